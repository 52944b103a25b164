import { expect, it } from 'vitest'
import { tareBuffer, weightTypeTools, zeroBuffer } from './scaleProtocol'

const read = (text: string) =>
  Object.values(weightTypeTools)
    .find(({ test }) => test(text))
    ?.read(text)

const settled = (type: 'stable' | 'OkStable', weight: number, flags: { zero?: true; tare?: true } = {}) => ({
  type,
  weight,
  zero: false,
  tare: false,
  ...flags,
})

it.each<[message: string, reading: object | undefined]>([
  ['Wa543210BNBT', settled('stable', 12.345, { tare: true })],
  ['Wa-543210BZBN and more', { ...settled('stable', -12.345, { zero: true }), instructStr: 'Wa-543210BZBN' }],
  ['Wa000000BzBt', settled('stable', 0)],
  ['Wa0001BNBN', settled('stable', 100)],
  ['Wa12BNBN', settled('stable', 21)],
  ['WaBNBN', settled('stable', 0)],
  ['OKWa543210BZBN', settled('OkStable', 12.345, { zero: true })],
  ['Wn-005000', { type: 'unstable', weight: -0.5 }],
  ['Wn-', { type: 'unstable', weight: 0 }],
  ['Wn-000000', { type: 'unstable', weight: 0 }],
  ['P000000', { type: 'tare', weight: 0 }],
  ['OKP002000', { type: 'OKTare', weight: 0.2 }],
  ['OK', { type: 'OK' }],
  ['OK\n', undefined],
  ['OKX', undefined],
  ['Wa123456', undefined],
  ['Xa123', undefined],
])('reads %j', (message, reading) => {
  expect(read(message)).toEqual(reading && expect.objectContaining(reading))
})

it('writes commands as four plain bytes', () => {
  expect([...new Uint8Array(tareBuffer)]).toEqual([0x42, 0x4a, 0x30, 0x31])
  expect([...new Uint8Array(zeroBuffer)]).toEqual([0x42, 0x4a, 0x30, 0x32])
})

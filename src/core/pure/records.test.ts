import { expect, it } from 'vitest'
import { deepCopy, qyDataVerification, sameRecord } from './records'

const file = (name: string) => ({ file: new File(['x'], name) })

it.each([
  [{ a: 1 }, { a: '1' }, false],
  [[1, 2], [2, 1], false],
  [{ a: 1, b: 2 }, { b: 2, a: 1 }, true],
  [{ a: 1 }, { a: 1, b: undefined }, false],
  [null, {}, false],
  [{ a: { b: [1] } }, { a: { b: [1] } }, true],
  [file('a.png'), file('a.png'), true],
  [file('a.png'), file('b.png'), false],
])('compares %j with %j: %s', (snapshot, current, same) => {
  expect(sameRecord(snapshot, current)).toBe(same)
})

it('notices a change of the data after the snapshot', () => {
  const lines = [{ amount: 2 }]
  const changes = qyDataVerification(lines)
  lines.push({ amount: 1 })
  expect(changes.checkData(lines)).toBe(false)
  lines.pop()
  expect(changes.checkData(lines)).toBe(true)
  lines[0] = { amount: 2.5 }
  expect(changes.checkData(lines)).toBe(false)
  changes.resetData(lines)
  expect(changes.checkData(lines)).toBe(true)
})

it('copies records and lists deeply, and keeps dates', () => {
  const source = { lines: [{ day: new Date() }] }
  const copy = deepCopy(source)
  expect(copy).toEqual(source)
  expect(copy.lines[0]).not.toBe(source.lines[0])
  expect(copy.lines[0]?.day).toBe(source.lines[0]?.day)
})

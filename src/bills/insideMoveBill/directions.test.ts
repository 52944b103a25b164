import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { auditRight, checkPair, followPair, newPair } from './directions'

const callApi = vi.hoisted(() => vi.fn(() => Promise.resolve({ shops: [{ pinYin: '3' }] })))
vi.mock('@/server', async (original) => ({ ...(await original<object>()), callApi }))

it.each([
  ['the user of either warehouse', 0, [false, true, true, true], [false, true, true, true]],
  ['the user of the issuing warehouse', 1, [false, false, true, true], [false, false, true, true]],
  ['the user of the receiving warehouse', 2, [false, true, false, true], [false, true, false, true]],
  ['the side that did not make the bill', '3', [false, false, true, true], [false, true, false, true]],
])('lets %s audit a transfer', (_name, way, ofArrivals, ofDepartures) => {
  const rights = (direction: string) =>
    ['0', '1', '2', '3'].map((status) => auditRight(way, status, direction))
  expect([rights('0'), rights('1')]).toEqual([ofArrivals, ofDepartures])
})

it('does not change the buttons of a stored transfer before its next reading', async () => {
  store.SETSTATE({ systemParams: { sysInsideMoveBillCheckWay: 0 } })
  const [header, pair] = [{ id: '1', inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' } }, newPair()]
  await checkPair(header, 'inHouseDTO', pair)
  expect([header, pair]).toMatchObject([{ insideMoveType: '0' }, { isFixed: false, mayAudit: false }])
})

it.each([
  ['both warehouses, who chooses the direction', '3', false, ''],
  ['the receiving one', '1', true, '0'],
])('asks again after a lost answer about the user of %s', async (_name, pinYin, isFixed, direction) => {
  vi.useFakeTimers()
  store.SETSTATE({ systemParams: { sysInsideMoveBillCheckWay: 0 } })
  const header = { id: '1', inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' }, insideMoveType: '' }
  const bill = reactive({ header, readings: 0, takeStored: () => {}, isEditable: () => true })
  const pair = newPair()
  followPair(bill as never, pair)
  callApi.mockRejectedValueOnce({ code: 5000 }).mockResolvedValueOnce({ shops: [{ pinYin }] })
  bill.readings++
  await vi.advanceTimersByTimeAsync(5000)
  expect(pair).toEqual({ isFixed, mayAudit: true })
  expect(header.insideMoveType).toBe(direction)
  vi.useRealTimers()
})

it('keeps the chosen warehouse after a lost check, and gives the bill its direction once that is answered', async () => {
  vi.useFakeTimers()
  const lost = { code: 5000 }
  callApi.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  const header = { inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' }, insideMoveType: '' }
  void checkPair(header, 'inHouseDTO', newPair())
  await vi.advanceTimersByTimeAsync(0)
  expect(header).toEqual({ inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' }, insideMoveType: '' })
  await vi.advanceTimersByTimeAsync(3000)
  expect(header).toMatchObject({ inHouseDTO: { id: 'in' }, insideMoveType: '0' })
  vi.useRealTimers()
})

it('keeps the direction that the user has chosen before a late answer allows either', async () => {
  const header = { inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' }, insideMoveType: '0' }
  callApi.mockRejectedValueOnce({ code: 5000 }).mockImplementationOnce(async () => {
    header.insideMoveType = '1'
    return { shops: [{ pinYin: '3' }] }
  })
  await checkPair(header, 'inHouseDTO', newPair())
  expect(header.insideMoveType).toBe('1')
})

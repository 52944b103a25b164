import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { auditRight, checkPair, newPair } from './directions'

vi.mock('@/server', async (original) => ({
  ...(await original<object>()),
  callApi: () => Promise.resolve({ shops: [{ pinYin: '3' }] }),
}))

it.each([
  ['any side', 0, [false, true, true, true], [false, true, true, true]],
  ['that of departure', 1, [false, false, true, true], [false, false, true, true]],
  ['that of arrival', 2, [false, true, false, true], [false, true, false, true]],
  ['the other side', '3', [false, false, true, true], [false, true, false, true]],
])('lets %s audit a transfer', (_name, way, ofArrivals, ofDepartures) => {
  const rights = (direction: string) =>
    ['0', '1', '2', '3'].map((status) => auditRight(way, status, direction))
  expect([rights('0'), rights('1')]).toEqual([ofArrivals, ofDepartures])
})

it('leaves the buttons of a stored transfer to its next reading while warehouses are chosen', async () => {
  store.SETSTATE({ systemParams: { sysInsideMoveBillCheckWay: 0 } })
  const [header, pair] = [{ id: '1', inHouseDTO: { id: 'in' }, outHouseDTO: { id: 'out' } }, newPair()]
  await checkPair(header, 'inHouseDTO', pair)
  expect([header, pair]).toMatchObject([{ insideMoveType: '0' }, { isFixed: false, mayAudit: false }])
})

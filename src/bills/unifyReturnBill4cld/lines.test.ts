import { expect, it } from 'vitest'
import { groupLines } from '@/bill-common/lines'
import { sortByHouses, unifyReturn, type ReturnLine } from './family'

it('keeps together what comes from one warehouse of the store', () => {
  const line = (to: string, from: string): ReturnLine => ({
    uuid: '',
    inHouseDTO: { id: to, name: to },
    outHouseDTO: { id: from, name: from },
  })
  const lines = [line('A', 'X'), line('B', 'Y'), line('A', 'Y'), line('A', 'X')]
  const groups = groupLines(sortByHouses(lines), (held: ReturnLine) => unifyReturn.houseOf?.(held))
  expect(groups.map((group) => [group.house.name, group.lines.length])).toEqual([
    ['A 退货仓库：X', 2],
    ['A 退货仓库：Y', 1],
    ['B 退货仓库：Y', 1],
  ])
})

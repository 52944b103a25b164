import { expect, it } from 'vitest'
import { byPairs, groupLines } from '@/bill-common/lines'
import { unifyReturnBill4cld, type Line } from './family'

it("groups goods by the store's warehouse that they come from", () => {
  const line = (to: string, from: string): Line => ({
    uuid: '',
    inHouseDTO: { id: to, name: to },
    outHouseDTO: { id: from, name: from },
  })
  const lines = [line('A', 'X'), line('B', 'Y'), line('A', 'Y'), line('A', 'X')]
  const houseOf = (held: Line) => unifyReturnBill4cld.houseOf?.(held)
  const groups = groupLines(byPairs(lines, houseOf), houseOf)
  expect(groups.map((group) => [group.house.name, group.lines.length])).toEqual([
    ['A 退货仓库：X', 2],
    ['A 退货仓库：Y', 1],
    ['B 退货仓库：Y', 1],
  ])
})

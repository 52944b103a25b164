import { expect, it } from 'vitest'
import type { BillLine, House } from '../lines'
import { takeMaterials, type MaterialRules } from './materials'

interface Line extends BillLine {
  amount: number
  house?: House
}

const line = (goods: string, amount: number, more: Partial<Line> = {}): Line => ({
  uuid: goods,
  goodsDTO: { id: goods },
  unitDTO: { id: 'piece', value: 1 },
  house: { id: 'kitchen' },
  amount,
  ...more,
})

const rules: MaterialRules<Line> = {
  amount: 'amount',
  houseOf: ({ house }) => house,
  take: (held, total) => (held.amount = total),
}
const box = { id: 'box', value: 12 }
const del = { id: '1', changeType: 'del' } as const

it.each<[string, Line[], Line[], [number, Line['changeType']][]]>([
  [
    'adds goods that the warehouse lacks',
    [line('rice', 1)],
    [line('oil', 2)],
    [
      [1, undefined],
      [2, 'add'],
    ],
  ],
  [
    'leaves lines alone that no recipe has touched',
    [line('rice', 1, { id: '1' })],
    [line('rice', 1, { id: '1' })],
    [[1, undefined]],
  ],
  [
    'gives a saved line its total, in its own unit',
    [line('rice', 1, { id: '1', unitDTO: box })],
    [line('rice', 24)],
    [[2, 'edit']],
  ],
  [
    'finds the live line beside a removed one',
    [line('rice', 1, del), line('rice', 2)],
    [line('rice', 5)],
    [
      [1, 'del'],
      [5, undefined],
    ],
  ],
  ['brings removed goods back', [line('rice', 1, del)], [line('rice', 5)], [[5, 'edit']]],
  [
    'leaves removed goods out when none are needed',
    [line('rice', 0, del)],
    [line('rice', 0, del)],
    [[0, 'del']],
  ],
  [
    'gives removed goods to the live line beside them',
    [line('rice', 0, del), line('rice', 2, { id: '2' })],
    [line('rice', 5, del)],
    [
      [0, 'del'],
      [5, 'edit'],
    ],
  ],
])('%s', (_name, lines, materials, result) => {
  const all = takeMaterials(lines, materials, rules)
  expect(all.map(({ amount, changeType }) => [amount, changeType])).toEqual(result)
})

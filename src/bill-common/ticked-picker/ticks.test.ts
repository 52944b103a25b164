import { expect, it } from 'vitest'
import { createTicks, type TickedRow } from './ticks'

interface TickableGoods extends TickedRow {
  code: string
  amount?: number | string
}

const listed = (code: string): TickableGoods => ({ uuid: '', code })
const keyOf = ({ code }: TickableGoods) => code

it('keeps a ticked row, with its amount, through another search', () => {
  const ticks = createTicks<TickableGoods>({ keyOf, amount: 'amount' })
  const rice = ticks.rowFor(listed('rice'))
  ticks.follow(Object.assign(rice, { amount: '2.' }))
  ticks.file(rice)

  expect(ticks.rowFor(listed('rice'))).toMatchObject({ amount: 2, checked: true })
  expect(ticks.rowFor(listed('oil'))).toMatchObject({ amount: '0', checked: false })
  expect(ticks.lines).toHaveLength(1)
})

it('drops a row that is set back to 0, or keeps it and asks for its amount, as the picker wants it', () => {
  for (const keepsEmptied of [false, true]) {
    const ticks = createTicks<TickableGoods>({ keyOf, amount: 'amount', keepsEmptied })
    const row = ticks.rowFor(listed('rice'))
    for (const amount of ['5', '0']) ticks.follow(Object.assign(row, { amount }))
    expect([row.checked, ticks.lines.length, ticks.lacksAmount()]).toEqual([
      false,
      Number(keepsEmptied),
      keepsEmptied,
    ])
    for (const checked of [true, false]) ticks.turn(Object.assign(row, { checked }))
    expect(ticks.lines).toHaveLength(0)
  }
})

it('replaces all ticked rows, and updates those on the screen', () => {
  const ticks = createTicks<TickableGoods>({ keyOf })
  const shown = ['rice', 'oil', 'salt'].map((code) => ticks.rowFor(listed(code)))
  ticks.toggle(shown[2] as TickableGoods)
  ticks.replace(['rice', 'oil'].map(listed), shown)
  expect(shown.map(({ checked }) => checked)).toEqual([true, true, false])
  ticks.toggle(shown[0] as TickableGoods)
  expect(ticks.lines.map(keyOf)).toEqual(['oil'])
})

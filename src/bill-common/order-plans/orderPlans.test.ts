import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { fillAssistAmount, joinPlanLines, type PlanLine } from './orderPlans'

interface Line extends PlanLine {
  house: string
}

const line = (goods: string, fields: Partial<Line> = {}): Line => ({
  uuid: `${goods}-${fields.id ?? ''}-${fields.busUnitAmount ?? 0}`,
  goodsDTO: { id: goods },
  changeType: 'add',
  house: 'kitchen',
  ...fields,
})
const houseOf = ({ house }: Line) => ({ id: house })
const join = (lines: Line[], ...imported: Line[]) => joinPlanLines(lines, imported, { houseOf })
const brief = (lines: Line[]) =>
  lines.map(({ id, goodsDTO, busUnitAmount, changeType }) => [id, goodsDTO?.id, busUnitAmount, changeType])

it('fills the live line of the same goods and warehouse, and adds what is left', () => {
  const held = [
    line('rice', { id: '1', busUnitAmount: 1, changeType: 'del' }),
    line('rice', { busUnitAmount: 2 }),
    line('oil', { id: '2', busUnitAmount: 3, changeType: undefined }),
    line('salt', { id: '3', busUnitAmount: 4, house: 'freezer', changeType: undefined }),
  ]
  const once = join(
    held,
    line('rice', { busUnitAmount: 7 }),
    line('oil', { busUnitAmount: 8 }),
    line('salt', { busUnitAmount: 9 }),
  )
  expect(brief(once)).toEqual([
    ['1', 'rice', 1, 'del'],
    [undefined, 'rice', 7, 'add'],
    ['2', 'oil', 8, 'edit'],
    [undefined, 'salt', 9, 'add'],
    ['3', 'salt', 4, undefined],
  ])
  expect(held[1]?.busUnitAmount).toBe(2)
  // A line that was filled by one import is left alone by the next.
  expect(brief(join(once, line('oil', { busUnitAmount: 5 })))).toContainEqual([undefined, 'oil', 5, 'add'])
})

it('lets the next import fill lines of a warehouse that was new to the bill', () => {
  const first = join([], line('rice', { busUnitAmount: 1 }))
  expect(brief(join(first, line('rice', { busUnitAmount: 2 })))).toEqual([[undefined, 'rice', 2, 'add']])
})

it('keeps the place of a warehouse whose goods were removed before', () => {
  const held = [
    line('rice', { id: '1', changeType: 'del' }),
    line('salt', { id: '2', house: 'freezer', changeType: undefined }),
  ]
  expect(join(held, line('oil')).map(({ house }) => house)).toEqual(['kitchen', 'kitchen', 'freezer'])
})

it('keeps one line for goods that an order may contain only once', () => {
  const held = [
    line('rice', { id: '1', busUnitAmount: 1, changeType: 'del' }),
    line('oil', { busUnitAmount: 2, importByPlan: true }),
    line('leek', { id: 'free', busUnitAmount: 3, changeType: 'del' }),
  ]
  const imported = ['rice', 'oil', 'leek'].map((goods) => line(goods, { busUnitAmount: 7 }))
  const takesImport = ({ id }: Line) => id !== 'free'
  expect(brief(joinPlanLines(held, imported, { houseOf, oneLineEach: true, takesImport }))).toEqual([
    ['1', 'rice', 7, 'edit'],
    [undefined, 'oil', 7, 'add'],
    ['free', 'leek', 3, 'del'],
    [undefined, 'leek', 7, 'add'],
  ])
})

beforeEach(() => store.$reset())

it.each([
  [{ sysAssistAmountRule: 0 }, {}, '1.50'],
  [{ sysAssistAmountRule: 0 }, { numbersAssist: true }, 1.5],
  [{ sysAssistAmountRule: 1 }, {}, 0],
  [{ sysAssistAmountRule: 1, sysAssistAmountMustFill: true }, {}, 1],
])('sets the second amount by the rules %o', (rules, plans, amount) => {
  store.systemParams = { sysOpenAssistUnitAmount: true, ...rules }
  store.sysPointSize = 2
  const taken = line('rice', { busUnitAmount: 3, unitDTO: { value: 2 } })
  taken.goodsDTO = { hasAssistUnit: true, assistUnit: 'bag', assistUnitRatio: 4 }
  fillAssistAmount(taken, plans)
  expect(taken).toMatchObject({ assistUnit: 'bag', assistUnitAmount: amount })
})

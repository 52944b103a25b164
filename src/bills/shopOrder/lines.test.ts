import { beforeEach, expect, it } from 'vitest'
import { recognise } from '@/bill-common/versions/recognise'
import { store } from '@/core/state/store'
import { followMain } from './attachedGoods'
import { changeAmount, changeAssist, readLine } from './figures'
import { shopOrder } from './family'
import { lineCell } from './lineRules'
import { brokenLimits, wrongAmount, wrongPick } from './limits'
import type { Bill, Line } from './record'

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2, systemParams: { customVersion: '' } })
})

const line = (fields: Partial<Line>): Line => ({ uuid: '1', changeType: 'add', ...fields })

it.each<[Partial<Line>, string | undefined]>([
  [{ busUnitAmount: 100, maxOrder: 100 }, undefined],
  [{ busUnitAmount: 7, maxOrder: 100, rounding: 6 }, '订货数量不能大于最大数量100\n订货数量必须是6的倍数'],
  [{ busUnitAmount: 1, minOrder: 2, rounding: 0 }, '订货数量不能小于最小数量2\n'],
  [{ busUnitAmount: 7, minOrder: '2.00', maxOrder: '0.00', rounding: '0.00' }, undefined],
  [{ busUnitAmount: 0.3, rounding: 0.1 }, undefined],
  [{ busUnitAmount: 0.35, rounding: 0.1 }, '订货数量必须是0.1的倍数'],
])('checks %o against the ordering plan', (fields, message) => {
  expect(brokenLimits(line(fields))).toBe(message)
})

it('tells attached goods from those ordered by hand, whatever the order of the lines', () => {
  const leek = { goodsDTO: { id: 'leek' }, houseDTO: { id: 'kitchen' } }
  const typed = line({ ...leek, uuid: 'typed' })
  const along = line({ ...leek, uuid: 'along', attachGoods: { id: 'pork' } })
  const theirs = [along, typed].map((sent) => ({ ...sent, id: `id ${sent.uuid}`, uuid: '' }))
  recognise(theirs, [], [typed, along], { keyOf: (known) => shopOrder.lineKey?.(known) ?? '' })
  expect(theirs.map(({ uuid }) => uuid)).toEqual(['along', 'typed'])
})

it('refuses an amount of 0, unless the goods are mandatory', () => {
  const none = line({ busUnitAmount: 0 })
  expect(wrongAmount(none)).toBe('非必订品项订货数量不能为0')
  expect(wrongAmount({ ...none, must: true })).toBeUndefined()
  expect(wrongPick({ ...none, minOrder: 5 })).toBeUndefined()
  expect(wrongPick({ ...none, minOrder: 5, must: true })).toContain('5')
})

it('keeps the prices of goods with an amount of 0', () => {
  const none = line({ busUnitAmount: 0, consultPrice: 3, consultTaxPrice: 3.27, consultMoney: 9 })
  readLine(none)
  expect(none).toMatchObject({ consultPrice: 3, consultMoney: 0 })
  none.busUnitAmount = 2
  changeAmount(none)
  expect(none).toMatchObject({ consultMoney: 6, consultMoneyWithTax: 6.54, consultTaxMoney: 0.54 })
})

it("applies one customer's rules to the second amount", () => {
  const goodsDTO = { id: 'g', hasAssistUnit: true, assistUnitRatio: 3 }
  const row = line({ busUnitAmount: 7, goodsDTO, unitDTO: { value: 1 } })
  const params = { customVersion: 'ED_IVY', sysOpenAssistUnitAmount: true, sysAssistAmountRule: 1 }
  store.SETSTATE({ systemParams: params })
  changeAmount(row)
  expect(row.assistUnitAmount).toBe(3)
  row.assistUnitAmount = 2
  changeAssist(row)
  expect(row.busUnitAmount).toBe(7)
  store.SETSTATE({ systemParams: { ...params, sysAssistAmountDecimal: 1 } })
  changeAssist(row)
  expect(row.busUnitAmount).toBe(6)
})

it('calculates the amounts of attached goods from the main amount', () => {
  store.auth.billSysAuth = { shopOrderBill: { sysOrderGoodsAttachShow: {} } }
  const rule = (id: string, busAmount: number, attachGoodsMainAmount: number) => ({
    ...{ goods: { id }, busUnit: { id: 'u', name: '包', value: 1 }, busAmount, attachGoodsMainAmount },
    ...{ consultPrice: 2, consultTaxPrice: 2.26 },
  })
  const main = line({
    goodsDTO: { id: 'meat' },
    unitDTO: { value: 0.2 },
    goodsAttachList: [rule('leek', 2, 0.2), rule('chili', 1, 0.6)],
  })
  const lines = [main]
  const follow = (amount: number) => {
    main.busUnitAmount = amount
    followMain(lines, main)
    return lines.slice(1).map(({ goodsDTO, busUnitAmount }) => [goodsDTO?.id, busUnitAmount])
  }
  expect(follow(3)).toEqual([
    ['leek', 6],
    ['chili', 1],
  ])
  expect(lines[1]).toMatchObject({ consultMoney: 12, consultTaxMoney: 1.56, attachGoods: { id: 'meat' } })
  expect(follow(2)).toEqual([
    ['leek', 4],
    ['chili', 0],
  ])
  expect(follow(0.5)).toEqual([])
  expect(follow(0.6)).toEqual([])
  expect(follow(1)).toHaveLength(2)
})

it('leaves attached goods alone while an amount is typed', async () => {
  store.auth.billSysAuth = { shopOrderBill: { sysOrderGoodsAttachShow: {} } }
  const [goodsDTO, leek, unit] = [{ id: 'meat' }, { id: 'leek' }, { value: 1 }]
  const rule = { goods: leek, busUnit: unit, busAmount: 1, attachGoodsMainAmount: 20 }
  const main = line({ goodsDTO, unitDTO: unit, busUnitAmount: 40, goodsAttachList: [rule] })
  const along = line({ uuid: '2', goodsDTO: leek, attachGoods: goodsDTO, busUnitAmount: 2, memo: 'fresh' })
  const bill = { lines: [main, along] } as Bill
  const { rows, leave } = lineCell(bill)
  const type = (busUnitAmount: number) => {
    Object.assign(main, { busUnitAmount })
    for (const row of rows) if ('field' in row && row.field === 'busUnitAmount') row.change?.(main)
  }
  const before = { ...main }
  for (const typed of [6, 65]) type(typed)
  await leave?.(main, 'busUnitAmount', before)
  expect(bill.lines).toMatchObject([{ busUnitAmount: 65 }, { busUnitAmount: 3, memo: 'fresh' }])

  bill.lines.pop()
  await leave?.(main, 'busUnitAmount')
  await leave?.(main, 'assistUnitAmount', { ...main, assistUnitAmount: 9 })
  expect(bill.lines).toHaveLength(1)
})

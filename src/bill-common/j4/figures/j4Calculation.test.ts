import { beforeEach, describe, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from './j4Calculation'
import { $qyNotify } from '@/ui/messages/notify'

const setParams = (params: object = {}) =>
  store.SETSTATE({
    sysPointSize: 3,
    systemParams: {
      sysOpenAssistUnitAmount: true,
      sysAssistAmountRule: 0,
      sysAssistAmountMustFill: true,
      ...params,
    },
  })

beforeEach(() => setParams())

const assistLine = (fields: object = {}, assistUnitRatio = 2.5) => ({
  busUnitAmount: 3,
  assistUnitAmount: 0,
  unitDTO: { value: 3 },
  goodsDTO: { hasAssistUnit: true, assistUnitRatio },
  ...fields,
})

describe('the assist amount', () => {
  it.each([
    [3, 2.5, 0, 4],
    [3, 7, 1, 1.286],
    [2.1, 0.9, 0, 7],
    [3, 0, 0, 5],
  ])(
    'follows the amount %s at the ratio %s, decimals %s',
    (busUnitAmount, ratio, sysAssistAmountDecimal, result) => {
      setParams({ sysAssistAmountDecimal })
      const row = assistLine({ busUnitAmount, additional: { assistUnitAmount: 5 } }, ratio)
      $qyJ4Calculation.changeAssistAmount(row, 'busUnitAmount', 'amount')
      expect(row).toMatchObject({ additional: { assistUnitAmount: result }, assistUnitAmount: 0 })
    },
  )

  it('stays as typed, and determines the amount if the server’s rule says so', () => {
    const row = assistLine({ assistUnitAmount: 2 })
    $qyJ4Calculation.changeAssistAmount(row, 'busUnitAmount', 'assistAmount')
    expect(row).toMatchObject({ busUnitAmount: 3, assistUnitAmount: 2 })

    setParams({ sysAssistAmountRule: 1 })
    $qyJ4Calculation.changeAssistAmount(row, 'busUnitAmount', 'amount')
    expect(row).toMatchObject({ busUnitAmount: 3, assistUnitAmount: 2 })
    $qyJ4Calculation.changeAssistAmount(row, 'busUnitAmount', 'assistAmount')
    expect(row.busUnitAmount).toBe(1.667)
  })

  it('is required on a line with an amount', async () => {
    const notice = vi.spyOn($qyNotify, 'fail').mockResolvedValue()
    const { checkAssistAmount, checkAddAssistAmount } = $qyJ4Calculation
    const refusal = '数量不符合规则'
    const shown = assistLine({ additional: { assistUnit: '箱', assistUnitAmount: '' } })
    await expect(checkAssistAmount(shown, 'busUnitAmount')).rejects.toBe(refusal)
    await expect(checkAssistAmount(assistLine({ assistUnit: '箱' }))).rejects.toBe(refusal)
    await expect(checkAddAssistAmount(assistLine({ assistUnitAmount: undefined }))).rejects.toBe(refusal)
    expect(notice.mock.calls).toEqual(Array(3).fill(['辅助数量必须大于0']))

    await checkAssistAmount({ ...shown, busUnitAmount: 0 } as typeof shown, 'busUnitAmount')
    await checkAddAssistAmount(assistLine({ assistUnitAmount: null }))
    const added = assistLine()
    $qyJ4Calculation.setDataAssist(added)
    await checkAddAssistAmount(added)
    setParams({ sysOpenAssistUnitAmount: false })
    await checkAssistAmount(shown)
    expect($qyJ4Calculation.changeAssistAmount(shown, 'busUnitAmount', 'amount')).toBe(false)
  })
})

it('turns a weight into an amount in the unit of the line', () => {
  const line = { goodsDTO: { countValue: 2 }, unitDTO: { value: 3 } }
  expect($qyJ4Calculation.computeAmountByWeight(2.5, line)).toBe(1.667)
})

describe('the money of a line', () => {
  const line = {
    busUnitAmount: 3,
    price: 2.5,
    taxPrice: 2.83,
    taxes: 0.13,
    money: 1,
    moneyWithTax: 2,
    taxMoney: 1,
  }

  it.each([
    ['amount', 3, { money: 7.5, moneyWithTax: 8.49, taxMoney: 0.99, price: 2.5, busUnitAmount: 3 }],
    ['amount', '', { money: 0, moneyWithTax: 2, taxMoney: 0 }],
    ['moneyWithTax', 8.49, { taxPrice: 2.83, money: 7.513, price: 2.504, taxMoney: 0.977 }],
    ['money', 10, { moneyWithTax: 11.3, price: 3.333, taxPrice: 3.767, taxMoney: 1.3 }],
    ['money', 10.01, { moneyWithTax: 11.3113 }],
    ['money', 0, { money: 0, moneyWithTax: 0, taxMoney: 0, price: 2.5 }],
    ['taxPrice', 2.26, { price: 2, money: 6, moneyWithTax: 6.78 }],
    ['price', 2.125, { taxPrice: 2.401, money: 6.375, moneyWithTax: 7.203 }],
  ] as const)('follows from an edit of %s to %j', (field, value, result) => {
    const row = { ...line }
    $qyJ4Calculation.calcMoney(field, value, row)
    expect(row).toMatchObject(result)
  })

  it('is 0 on a gift, whose prices stay', () => {
    const row = { ...line, giftFlag: true }
    $qyJ4Calculation.calcMoney('price', 9, row)
    expect(row).toMatchObject({ money: 0, moneyWithTax: 0, taxMoney: 0, price: 2.5 })
  })

  it('leaves the prices alone at the amount 0', () => {
    const row = { ...line, busUnitAmount: '0' }
    $qyJ4Calculation.calcMoney('money', 10, row)
    expect(row).toMatchObject({ price: 2.5, taxPrice: 2.83, moneyWithTax: 11.3 })
    $qyJ4Calculation.calcMoney('moneyWithTax', 22.6, row)
    expect(row).toMatchObject({ price: 2.5, taxPrice: 2.83, money: 20 })
  })
})

it.each([
  ['amount', 3, { busUnitAmount: 3, noTaxCostMoney: 6, costMoneyWithTax: 6.78, costTaxMoney: 0.78 }],
  [
    'moneyWithTax',
    10.001,
    { busUnitAmount: 2, costTaxPrice: 5.001, costPrice: 4.426, noTaxCostMoney: 8.852 },
  ],
] as const)('finds the cost from %s', (field, value, result) => {
  const row = { busUnitAmount: 2, costPrice: 2, costTaxPrice: 2.26, costTaxes: 0.13 }
  $qyJ4Calculation.calcCostMoney(field, value, row)
  expect(row).toMatchObject(result)
})

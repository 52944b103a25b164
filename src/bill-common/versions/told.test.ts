import { expect, test } from 'vitest'
import { $qyCalculation } from '@/core/state/calculation'
import { cloudFigures } from '../cloud/cloudFigures'
import { j4LineMoney } from '../j4/figures/j4LineMoney'
import type { BillLine } from '../lines'
import { tellLost } from './told'

interface Line extends BillLine {
  busUnitInAmount: number
  price: number
  inMoney: number
  taxPrice: number
  inMoneyWithTax: number
}

const stored: Line = {
  ...{ uuid: 'a', id: '1', goodsDTO: { name: '土豆' }, unitDTO: { name: '千克', value: 1 } },
  ...{ busUnitInAmount: 2, price: 4, inMoney: 8, taxPrice: 4, inMoneyWithTax: 8 },
}
const j4 = j4LineMoney<Line>({
  ...{ amount: 'busUnitInAmount', price: 'price', money: 'inMoney' },
  ...{ taxPrice: 'taxPrice', moneyWithTax: 'inMoneyWithTax' },
})
const cloud = $qyCalculation('stockOrderBill4cld')

const servers = {
  j4: {
    figures: j4.figures,
    amount: j4.changeAmount,
    price: (line: Line) => j4.edit(line, 'taxPrice'),
    money: (line: Line) => j4.edit(line, 'moneyWithTax'),
  },
  cloud: {
    figures: cloudFigures('stockOrderBill4cld'),
    amount: cloud.changeAmount,
    price: cloud.changePriceWithTax,
    money: cloud.changeMoneyWithTax,
  },
}

test.each(Object.entries(servers))(
  'names prices and moneys that the user has typed, and none that follow from an amount (%s)',
  (_name, { figures, ...change }) => {
    const tell = (...typed: ['amount' | 'price' | 'money', number][]) => {
      const line = { ...stored }
      const fields = { amount: 'busUnitInAmount', price: 'taxPrice', money: 'inMoneyWithTax' }
      for (const [figure, value] of typed) change[figure](Object.assign(line, { [fields[figure]]: value }))
      return tellLost([line], () => stored, figures)
    }
    expect(tell(['amount', 7])).toEqual(['土豆 7千克'])
    expect(tell(['money', 9])).toEqual(['土豆 金额 9'])
    expect(tell(['price', 5], ['amount', 7])).toEqual(['土豆 7千克 价格 5'])
    // The new amount has replaced the typed money.
    expect(tell(['money', 9], ['amount', 7])).toEqual(['土豆 7千克'])
  },
)

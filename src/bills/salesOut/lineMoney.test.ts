import { expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { fineMoney, money, readLine } from './lineMoney'
import type { Line } from './record'

const sold = (more: Partial<Line>): Line => {
  const line = { uuid: '1', unitDTO: { value: 1 }, sendTaxes: 0, ...more } as Line
  readLine(line)
  return line
}

it('rounds the price of stored goods as money, before a new amount is multiplied by it', () => {
  store.SETSTATE({ sysPointSize: 3, sysMoneyPointSize: 2 })
  const line = sold({ busUnitOutAmount: 10, price: 3.075, sendMoney: 30.75, sendMoneyWithTax: 30.75 })
  money.changeAmount(Object.assign(line, { busUnitOutAmount: 123 }))
  expect(line).toMatchObject({ price: 3.08, sendMoney: 378.84, sendMoneyWithTax: 378.84 })
})

it.each([
  [3, { price: 62.303, sendMoney: 186.91 }],
  [0, { price: 62, sendMoney: 186 }],
])(
  'at a new tax rate, rounds only the price without tax to the %i decimals of amounts',
  (sysPointSize, net) => {
    store.SETSTATE({ sysPointSize, sysMoneyPointSize: 2 })
    const line = sold({ busUnitOutAmount: 3, sendTaxes: 0.13, sendMoney: 180.27, sendMoneyWithTax: 203.73 })
    fineMoney.changeRate(line, 0.09)
    expect(line).toMatchObject({ ...net, taxPrice: 67.91, sendMoneyWithTax: 203.73 })
    money.changeAmount(Object.assign(line, { busUnitOutAmount: 4 }))
    expect(line).toMatchObject({ price: net.price, sendMoneyWithTax: 271.64 })
  },
)

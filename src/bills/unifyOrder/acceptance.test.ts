import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { acceptLine } from './acceptance'

const known = { inMoney: 10, taxInMoney: 1.3, inMoneyWithTax: 11.3 }

it.each<[string, string, object, object]>([
  ['3 of 3 boxes', '3', {}, known],
  ['2 of 3 boxes', '2', {}, { inMoney: 6.66, taxInMoney: 0.87, inMoneyWithTax: 7.53 }],
  ['3 boxes again', '3', { checkFlag: '1', checkAmount: 3 }, known],
  ['3 boxes after 2', '3', { checkFlag: '1', checkAmount: 2 }, { inMoney: 9.99 }],
  ['2 boxes again, when 3 are received', '2', { checkFlag: '1', checkAmount: 2 }, { inMoney: 6.66 }],
])(
  'accepts %s for their price, unless the money of the bill is for as many',
  async (_what, amount, accepted, money) => {
    store.SETSTATE({ sysPointSize: 2 })
    const put = vi.spyOn($qyHttp, 'requestPut').mockResolvedValue({})
    const bill = { busUnitInAmount: 3, price: 3.33, tax: 0.13, ...known }
    await acceptLine({ uuid: '1', id: 'a', ...bill, ...accepted }, amount, 'g')
    expect(put).toHaveBeenLastCalledWith(expect.objectContaining({ data: [expect.objectContaining(money)] }))
  },
)

import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { acceptLine } from './acceptance'

it.each([
  ['3', { inMoney: 10, taxInMoney: 1.3, inMoneyWithTax: 11.3 }],
  ['2', { inMoney: 6.66, taxInMoney: 0.87, inMoneyWithTax: 7.53 }],
])(
  'accepts %s of 3 boxes for their price, but all of them for the money of the bill',
  async (typed, money) => {
    store.SETSTATE({ sysPointSize: 2 })
    const put = vi.spyOn($qyHttp, 'requestPut').mockResolvedValue({})
    const bill = {
      busUnitInAmount: 3,
      price: 3.33,
      tax: 0.13,
      inMoney: 10,
      taxInMoney: 1.3,
      inMoneyWithTax: 11.3,
    }
    await acceptLine({ uuid: '1', id: 'a', ...bill, checkAmount: typed }, 'g')
    expect(put).toHaveBeenLastCalledWith(expect.objectContaining({ data: [expect.objectContaining(money)] }))
  },
)

import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { lineOfRequisition } from './requisitionLines'

beforeEach(() => store.SETSTATE({ sysPointSize: 2 }))

it('makes a new line of a requested one, with its prices', () => {
  const requested = {
    uuid: 'u',
    id: 'R1',
    billId: 'R',
    price: 10,
    taxes: 0.13,
    busUnitInAmount: 4,
    inMoney: 40,
  }
  const line = lineOfRequisition({ ...requested, inHouseDTO: { id: 'h' }, taxPrice: 11.3 })
  expect(line).toMatchObject({
    ...{ uuid: 'u', changeType: 'add', preDetailId: 'R1', billId: '', price: 10, priceWithTax: 11.3 },
    ...{ busUnitOutAmount: 4, outMoney: 40, outHouseDTO: { id: 'h' } },
  })
  for (const field of ['id', 'inHouseDTO', 'busUnitInAmount', 'inMoney'])
    expect(line).not.toHaveProperty(field)

  // The import writes 0 for a price that was never sent.
  expect(lineOfRequisition({ ...requested, taxPrice: 0 }).priceWithTax).toBe(11.3)
  expect(lineOfRequisition({ ...requested, taxes: undefined })).toMatchObject({ taxes: 0, priceWithTax: 10 })
  expect(lineOfRequisition({ ...requested, priceWithTax: 12, taxPrice: 11 }).priceWithTax).toBe(12)
})

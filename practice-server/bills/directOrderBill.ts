/*
 * Provides orders that go straight from a supplier to a store. Shared behaviour for the exchange
 * with suppliers is spread in from `ediStates`, and the samples differ in their `progress` to show
 * its stages.
 */
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { businessTypes } from '../data/terms'
import { pricedLine } from '../pickLines'
import { ediStates, ordered } from '../supplierOrders'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * The kitchen is the default warehouse; a `houseDTO` in `more` replaces it.
 */
const order = (code: string, amount: number, more: Fields = {}, unitName?: string) =>
  pricedLine(code, amount, ordered, { houseDTO: kitchen, ...more }, unitName)

/**
 * The empty slot skips the second business type.
 */
const [daily, , bulk] = businessTypes

/**
 * The samples spread this first and then replace single fields, such as the business type or
 * supplier.
 */
const header = {
  shopDTO: store,
  supplierDTO: suppliers[0],
  businessTypeDTO: daily,
  billEmp: '王芳',
  arriveDate: daysAgo(-1),
}

/**
 * The order of properties matters: `ediStates` would replace a property of the same name above it,
 * while `seed` comes after it and stays.
 */
export const bills = [
  defineBill({
    server: 'j4',
    resource: 'directOrder',
    rights: 'directOrderBill',
    answerKey: 'directOrderBills',
    numberPrefix: 'ZSDH',
    tells: ['approval'],
    preset: { ediInteractionFlag: '0', openSupplement: '0' },
    todo: { group: '订货管理', code: 'directOrderBill', name: '直送订货单' },
    ...ediStates,
    // The centre creates these orders from the stores' requests. Users can't create any, so there is an
    // example of each kind.
    seed: () => [
      {
        ...header,
        ...{ businessTypeDTO: bulk, progress: '1', viewState: '1' },
        details: [order('1102', 6)],
      },
      {
        ...header,
        ...{ businessTypeDTO: bulk, progress: '-3', refuseReason: '价格偏高' },
        details: [order('1101', 5)],
      },
      {
        ...header,
        ...{ businessTypeDTO: bulk, progress: '0' },
        supplierDTO: suppliers[2],
        details: [order('3001', 3, { houseDTO: freezer })],
      },
      {
        ...header,
        details: [
          order('1104', 2),
          order('2101', 10, { houseDTO: freezer, assistUnit: '只', assistUnitAmount: 8 }),
          order('1101', 30),
          order('1001', 1, { giftFlag: true, money: 0, moneyWithTax: 0, taxMoney: 0 }),
        ],
      },
    ],
  }),
]

/*
 * Defines the bills for goods that suppliers deliver straight to a store, with three example
 * bills. `delivered` builds each line twice over: the figures as received, and the supplier's
 * announced figures beside them. The operations for prices, quick access and free bills come from
 * the shared receipts code, as does the filter for differences. Returns of such deliveries read
 * these bills through the exported list.
 */
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { businessTypes } from '../data/terms'
import { houseNames, pricedLine, received, round, sumOf } from '../pickLines'
import { differenceFilter, ediPrices, freeBills, issue } from '../receipts'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/** A line as the supplier announced it. */
function delivered(code: string, amount: number, inHouseDTO = kitchen, more: Fields = {}): Fields {
  // `rawAmount` starts equal to the amount, so a new line shows no difference from what was
  // announced.
  const line = pricedLine(code, amount, received, { inHouseDTO, rawAmount: amount })
  // Goods without an assist unit get `additional: null`. Otherwise the count is rounded up to
  // whole units: 10 at a ratio of 4 gives 3. The tax rate is sent as a percentage, so 0.13 becomes
  // 13. `more` is spread last and can override anything computed here.
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  return {
    ...line,
    ediDeliveryAmount: amount,
    ediDeliveryPrice: line.taxPrice,
    ediDeliveryMoneyWithTaxes: line.inMoneyWithTax,
    ediDeliveryTaxes: round(Number(line.tax) * 100),
    additional: assistUnit
      ? { assistUnit, assistUnitAmount: Math.ceil(amount / Number(assistUnitRatio)) }
      : null,
    ...more,
  }
}

const header = {
  shopDTO: store,
  businessTypeDTO: businessTypes[0],
  billEmp: '系统',
  orderDate: daysAgo(2),
  arriveDate: daysAgo(0),
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'shopdirectinbills',
    rights: 'shopDirectInBill',
    numberPrefix: 'ZSRK',
    tells: ['weighing', 'approval'],
    approval: 'shopDirectInBill',
    preset: { autoType: 0, receiveState: 0, ediSendState: 0, openSupplement: '0' },
    todo: { group: '入库管理', code: 'directInBill', name: '直送入库单' },
    operations: {
      refreshAccounts: { edits: true },
      ...ediPrices,
      quickAccess: issue,
      getBill4MoneyIsZero: freeBills,
    },
    filters: differenceFilter,
    // The tax total is the received money with tax, under the name `taxMoney`.
    summary: (bill) => ({ taxMoney: sumOf(bill, 'inMoneyWithTax'), houseName: houseNames(bill) }),
    // The gift line sets its received money to zero through `more`, while its `ediDelivery` fields
    // keep the normal price and money, because they are computed before the override.
    seed: () => [
      {
        ...header,
        supplierDTO: suppliers[3],
        billState: 1,
        checkDate: daysAgo(1),
        checkEmp: '王芳',
        details: [delivered('4001', 6), delivered('4002', 4)],
      },
      {
        ...header,
        supplierDTO: suppliers[0],
        businessTypeDTO: businessTypes[2],
        details: [delivered('1001', 10), delivered('1101', 25)],
      },
      {
        ...header,
        supplierDTO: suppliers[1],
        ...{ progress: null, weightState: null },
        difference: true,
        ediSendState: 3,
        ediPriceFlag: '0',
        details: [
          delivered('2001', 18.5),
          delivered('2101', 12.5),
          delivered('2102', 20, freezer),
          delivered('2101', 5, freezer),
          delivered('2002', 6, kitchen, {
            isWeightSign: true,
            netWeight: 6,
            grossWeight: 6.4,
            skinWeight: 0.4,
            weightUnit: '千克',
          }),
          delivered('2103', 2, kitchen, { giftFlag: true, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 }),
        ],
      },
    ],
  }),
]

/*
 * Defines the bill by which the centre takes back goods from a store. Its examination comes on top
 * of the operations from `afterAudit` and is tracked in `billStateFlag`, separate from the other
 * states. The local `returned` computes a line's sums from the goods' current prices, and the
 * seeds use it to show bills at different stages.
 */
import { centreHeader, centreHouses } from '../centreLines'
import { defineBill } from '../billResource'
import { afterAudit } from '../billStates'
import { daysAgo, now } from '../clock'
import { stores, warehouses } from '../data/organisations'
import { named } from '../data/records'
import { billLine, round, sumOf } from '../pickLines'
import type { Fields } from '../types'

/**
 * Relies on the order of `centreHouses`: vegetables first, frozen goods second.
 */
const [vegetables, frozen] = centreHouses
const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * By default goods go from the store's kitchen to the centre's vegetable warehouse; `more` is
 * applied last and can override anything computed.
 */
function returned(
  code: string,
  busUnitInAmount: number,
  inHouseDTO = vegetables,
  outHouseDTO = kitchen,
  more: Fields = {},
): Fields {
  const { price, tax, taxPrice, goodsDTO, ...line } = billLine(code)
  // The amount in assisting units may be a fraction: 6 units at 12 per package give 0.5. Goods
  // without such a unit get 0, which also avoids dividing by a missing ratio.
  const { assistUnit, assistUnitRatio } = goodsDTO as Fields
  // Serves as both `inMoney` and `sendMoney`, so the two start equal. The rate is turned into a
  // percentage and rounded, because 0.07 * 100 isn't exactly 7 in floating point.
  const inMoney = round(busUnitInAmount * Number(price))
  return {
    ...line,
    goodsDTO,
    busUnitInAmount,
    parentAmount: busUnitInAmount,
    assistUnit,
    inAssistAmount: assistUnit ? round(busUnitInAmount / Number(assistUnitRatio)) : 0,
    inHouseDTO,
    outHouseDTO,
    price,
    inMoney,
    sendPrice: price,
    sendMoney: inMoney,
    sendTax: round(Number(tax) * 100),
    sendPriceTax: taxPrice,
    sendMoneyWithTax: round(busUnitInAmount * Number(taxPrice)),
    batchCode: `P${code}`,
    father: 'return1',
    ...more,
  }
}

/**
 * Spread over a line to mark it as added afterwards: it has no `father`, unlike the others.
 */
const appended = { father: null, entryFlag: '3' }

const header = {
  ...centreHeader,
  shopDTO: store,
  businessTypeDTO: named('0430_0300_0200', '中心统配返库单'),
}

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'unifyReturn',
    rights: 'unifyReturnBill4cld',
    numberPrefix: 'TPFK',
    atScale: 'anything',
    preset: { billReState: 0, weightState: '0' },
    summary: (bill) => ({ sumTaxInMoney: sumOf(bill, 'sendMoneyWithTax') }),
    operations: {
      ...afterAudit(0, 1),
      examineBill: {
        from: { billStateFlag: ['4', '1', '2'] },
        set: { billStateFlag: '3' },
        message: '审核成功',
        // Examining sets `billStateFlag` to '3', which `from` doesn't accept, so this runs once
        // per examination.
        change({ bill, query }) {
          // A `resetFlag` in the query wins over the bill's own, even when it says no: '0' keeps
          // the date although the bill's flag is set. Only without it does the bill decide.
          const resets = query.resetFlag === undefined ? bill.resetFlag : query.resetFlag === '1'
          if (resets) bill.businessDate = now()
        },
      },
    },
    // The first bill is already examined, the second can be examined, and the third has two added
    // lines, one of them with an amount of 0.
    seed: () => [
      {
        ...header,
        businessDate: daysAgo(9),
        billStateFlag: '3',
        weightState: '3',
        details: [returned('3003', 4, frozen, freezer)],
      },
      {
        ...header,
        businessDate: daysAgo(4),
        billStateFlag: '1',
        weightState: '1',
        details: [returned('1002', 6), returned('1103', 3)],
      },
      {
        ...header,
        businessDate: daysAgo(2),
        details: [
          returned('1101', 5, vegetables, kitchen),
          returned('2102', 2, frozen, freezer),
          returned('1002', 3, vegetables, freezer, appended),
          returned('4001', 0, vegetables, kitchen, appended),
        ],
      },
    ],
  }),
]

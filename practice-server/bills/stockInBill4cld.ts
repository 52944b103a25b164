/*
 * Serves the centre's purchase receipts on the `cld` server, along with goods and user pickers and
 * two ways to scan. Seed lines start as `centreLine` and get transport fields from the local
 * `received`. The picker and the scans reuse the shared flat goods functions and add only what a
 * receipt needs, such as the flags that unlock price and tax.
 */
import { centreHeader, centreHouses, centreLine, users } from '../centreLines'
import { madeByHand } from '../billFilters'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { suppliers } from '../data/partners'
import { named } from '../data/records'
import { page } from '../lookup'
import { linesByBarCode, pickFlatGoods, scanFlatGoods, sumOf } from '../pickLines'
import { Refusal, type Call, type Route } from '../route'
import type { Fields } from '../types'

const [vegetables, frozen] = centreHouses

function received(code: string, amount: number, inHouseDTO = vegetables): Fields {
  // `transMoney` is 0, so the totals without transport are the same as the line's own.
  const line = centreLine(code, amount, inHouseDTO)
  return {
    ...line,
    noTransMoney: line.inMoney,
    noTransInTaxesMoney: line.inMoneyWithTax,
    transMoney: 0,
    canChangeTaxFlag: true,
  }
}

const header = { ...centreHeader, businessTypeDTO: named('0430_0010_0100', '中心采购入库单') }

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'stockInBill',
    rights: 'stockInBill4cld',
    numberPrefix: 'ZXRK',
    preset: {
      weightState: '0',
      lockState: '0',
      createWay: 28,
      transMoney: 0,
      images: [],
      hsmSupplierDTO: { editTaxesFlag: true },
    },
    filters: { sourceId: madeByHand(28) },
    summary: (bill) => ({ sumTaxInMoney: sumOf(bill, 'inMoneyWithTax') }),
    // The first bill replaces the preset `createWay` of 28 with 1 and names its source order in
    // both the bill and the line; its planned amount of 30 equals the received one. The number 28
    // also stands in the `sourceId` filter, so the preset and the filter must change together.
    seed: () => [
      {
        ...header,
        supplierDTO: suppliers[0],
        businessDate: daysAgo(3),
        createWay: 1,
        fatherId: 'order1',
        details: [{ ...received('1101', 30), inBusPlanAmount: 30, father: 'order1' }],
      },
      {
        ...header,
        supplierDTO: suppliers[2],
        businessDate: daysAgo(1),
        billStateFlag: '3',
        details: [received('3003', 50, frozen)],
      },
      {
        ...header,
        supplierDTO: suppliers[0],
        billStateFlag: '1',
        details: [received('1002', 200), received('1103', 160)],
      },
      { ...header, supplierDTO: suppliers[1], details: [received('2102', 60, frozen), received('2103', 80)] },
    ],
  }),
]

function scanForLine({ fields }: Call): Fields {
  // If several lines match the bar code, the first one is used. No match is refused with a
  // message, so this route never answers with an empty line.
  const [line] = linesByBarCode(fields.barCode)
  if (!line) throw new Refusal('未查询到该品项')
  return line
}

const resource = '/accounts/:account/stockInBill'

export const routes: Route[] = [
  {
    path: `${resource}/users/:user/centerInDetails`,
    // The flags are added after the spread and therefore override values that the row may already
    // have.
    answer: (call) =>
      pickFlatGoods(call).map((row) => ({ ...row, canChangePriceFlag: true, canChangeTaxFlag: true })),
  },
  { path: `${resource}/users/:user/scancode`, answer: scanForLine },
  {
    path: `${resource}/scancode`,
    // This scan answers with a list of rows rather than a single line, and each row gets the same
    // suggested amount and batch code.
    answer: (call) =>
      scanFlatGoods(call).map((row) => ({
        ...row,
        adviseAmount: 2,
        batchCode: 'P1',
      })),
  },
  { path: `${resource}/users/:user/centerInUsers`, answer: (call) => page(call, users) },
]

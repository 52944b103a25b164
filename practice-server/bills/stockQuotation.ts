/*
 * Defines the bill that collects suppliers' quotes for goods, along with two lookups that supply
 * lines for it: one from stored requisitions, the other from the goods catalogue. Both lookups
 * filter first, then page, then shape the rows, so the costlier work is done for one page only.
 * The exported `bills` also let other modules find stored quotations through their resource.
 */
import {
  asked,
  commonFilters,
  dateFrom,
  dateTo,
  equals,
  isOn,
  ofBigClass,
  ofSmallClass,
  refersTo,
} from '../billFilters'
import { defineBill } from '../billResource'
import { refuseApproval } from '../billStates'
import { billsOf } from '../billStore'
import { daysAgo } from '../clock'
import { goods, goodsClasses } from '../data/goods'
import { stores } from '../data/organisations'
import { suppliers } from '../data/partners'
import { completeInquiry, inquiryOperations, inquiryStates, quoteOf, quotes } from '../inquiries'
import { page } from '../lookup'
import { billLine, round } from '../pickLines'
import type { Call, Route } from '../route'
import type { Fields } from '../types'
import { bills as applications } from './stockApply'

const [store] = stores

/** A line with the goods' latest price and the suppliers' quotes. */
function inquired(code: string, offers: Fields = {}): Fields {
  // The tax fields are taken out and put back under the names this bill uses, so the old names
  // don't remain beside them. `offers` is spread last and wins over the computed fields; without
  // it the line simply has no quotes from here.
  const { tax, taxPrice, ...line } = billLine(code)
  const prices = { taxes: tax, priceWithTax: taxPrice, bidPriceWithTax: taxPrice }
  return { ...line, ...prices, referencePrice: line.price, referenceTaxes: tax, ...offers }
}

/**
 * Approval moves `progress` and `viewState` together. Submitting sets both to '1'; withdrawing
 * needs `progress` '1' and sets both to '0'; agreeing needs `viewState` '1' and leaves '-2' and
 * '0', after which withdrawing no longer matches. `listsLines` compares with the number 1, so the
 * text '1' wouldn't bring the lines along.
 */
const quotations = defineBill({
  ...inquiryStates,
  server: 'j4',
  resource: 'stockquotationbills',
  rights: 'stockQuotation',
  answerKey: 'stockQuotationBills',
  numberPrefix: 'BJ',
  tells: ['approval', 'source'],
  // Comparisons import quotations together with their lines.
  listsLines: ({ stockPriceParity }) => stockPriceParity === 1,
  todo: { group: '采购管理', code: 'stockQuotation', name: '采购报价单' },
  filters: {
    ...inquiryStates.filters,
    planState: equals('planState'),
    reChecked: isOn('reChecked'),
    quotationDateStart: dateFrom('quotationDate'),
    quotationDateEnd: dateTo('quotationDate'),
    buyerId: refersTo('buyer'),
    sellerId: refersTo('seller'),
    bigClassId: ofBigClass,
    smallClassId: ofSmallClass,
    hasGeneratePlan: isOn('hasGeneratePlan'),
    originalQuotation: isOn('originalQuotation'),
    // This field decides whether lines are listed, not which bills match, so the filter lets every
    // bill through.
    stockPriceParity: () => true,
  },
  complete: completeInquiry,
  operations: {
    ...inquiryOperations('reCheck', 'unReCheck'),
    // Answers with an empty object and changes no bill.
    sendEDIcheckSup: () => ({}),
    sendBill: { edits: true, set: { ediInteractionFlag: '1' }, message: '发送成功' },
    reSendBillToEDI: { edits: true, set: { ediInteractionFlag: '1' }, message: '再次发送成功' },
    submitStoreBillApproval: { edits: true, set: { progress: '1', viewState: '1' } },
    unSubmitStoreBillApproval: { from: { progress: '1' }, set: { progress: '0', viewState: '0' } },
    agreedBillApproval: { from: { viewState: '1' }, set: { progress: '-2', viewState: '0' } },
    refuseBillApproval: refuseApproval,
  },
  // The lines differ on purpose of coverage: two positive quotes, one quote of 0, and goods
  // without quotes.
  seed: () => [
    {
      shopDTO: store,
      billEmp: '王芳',
      quotationName: '秋季蔬菜报价',
      quotationDate: daysAgo(2),
      quotationState: 1,
      originalQuotation: 1,
      validDateBegin: daysAgo(1),
      validDateEnd: daysAgo(-30),
      buyer: [store],
      buyerNum: 1,
      seller: suppliers.slice(0, 2),
      sellerNum: 2,
      details: [
        inquired('1101', quotes([quoteOf('p1', 2.8), quoteOf('p2', 2.6)], 'p1')),
        inquired('1102', quotes([quoteOf('p1', 3.1), quoteOf('p2', 0)], 'p1')),
        inquired('1104'),
      ],
    },
  ],
})

export const bills = [quotations]

/**
 * Returns audited requisitions with their lines. Each first line appears twice, as if its goods had been
 * requested twice.
 */
function importable(call: Call) {
  // Each requisition resource contributes its stored bills to one list, which the filters below
  // then narrow.
  const found = applications.flatMap((resource) => billsOf(call.world, resource))
  // The client sends the requesting organisation as `rdcId`.
  const filters = { ...commonFilters, billId: () => true, rdcId: refersTo('shopDTO') }
  return page(call, found.filter(asked(call.body, filters, 'importBill'))).map((bill) => {
    // `tax` is left out of the copy because it returns below as `taxes`.
    const lines = bill.details.map(({ tax, ...line }): Fields => {
      const amount = Number(line.busUnitAmount)
      // Both sums are rounded separately, and the tax is their difference, so net plus tax gives
      // the gross sum. With a price of 2, a taxed price of 2.18 and an amount of 5, that is 10,
      // 10.9 and 0.9.
      const [inMoney, inMoneyWithTax] = [line.price, line.taxPrice].map((price) =>
        round(Number(price) * amount),
      )
      const moneys = { inMoney, inMoneyWithTax, taxInMoney: round(Number(inMoneyWithTax) - Number(inMoney)) }
      return {
        ...{ ...line, ...moneys, taxes: tax, billId: bill.id },
        ...{ busUnitInAmount: amount, inHouseDTO: line.houseDTO },
      }
    })
    // The suffix keeps the repeated line's id distinct from the first one's. A bill without lines
    // gets no repeat, and `detailCount` includes it: three lines are reported as four.
    const again = lines.slice(0, 1).map((line) => ({ ...line, id: `${String(line.id)}-2` }))
    return { ...bill, detailCount: lines.length + again.length, details: [...lines, ...again] }
  })
}

/** Returns goods with their units and classes, without those that the bill already has. */
function goodsPages(call: Call) {
  const { delids, goodsTypeId } = call.fields
  // The fallback keeps a missing `delids` from turning into the text 'undefined'.
  const held = String(delids ?? '').split(',')
  // Without `goodsTypeId` the goods' class is compared with itself, so the condition holds for all
  // classes.
  const offered = goods.filter(
    ({ id, classId }) => !held.includes(id) && (goodsTypeId || classId) === classId,
  )
  return page(call, offered).map(({ units, ...row }) => {
    // Goods store just their small class, so the big one is found by searching for the class that
    // contains it. If none does, both names are undefined and the row is still returned.
    const big = goodsClasses.find(({ smallType }) => smallType.some(({ id }) => id === row.classId))
    const small = big?.smallType.find(({ id }) => id === row.classId)
    return { ...row, unitDTOS: units, goodsBigDTO: { name: big?.name }, goodsSmallDTO: { name: small?.name } }
  })
}

export const routes: Route[] = [
  {
    path: '/accounts/:shop/stockApplies/users/:user',
    m: 'importBill',
    answer: (call) => ({ stockApplyBills: importable(call) }),
  },
  {
    path: '/accounts/:account/users/:user/goods',
    m: 'goodsPageList',
    answer: (call) => ({ goods: goodsPages(call) }),
  },
]

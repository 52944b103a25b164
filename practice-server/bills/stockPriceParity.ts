/*
 * Defines the bill that sets suppliers' quotes for the same goods side by side, and answers two
 * lookups about quotes and quotations. Its lines depend on stored quotations: `complete` fills in
 * missing quotes by following `preDetailId` to a quotation's line, and the supplier lookup reads
 * quotes from quotations and comparisons alike. Both go through `quotationsOf`, which gathers the
 * bills of each quotation resource from the `World` at the time of the call.
 */
import { dateFrom, dateTo, equals, isOn, ofBigClass, ofSmallClass, refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { billsOf } from '../billStore'
import { daysAgo } from '../clock'
import { stores } from '../data/organisations'
import { suppliers } from '../data/partners'
import { completeInquiry, inquiryOperations, inquiryStates, quoteOf, quotes } from '../inquiries'
import { page } from '../lookup'
import { billLine } from '../pickLines'
import { isFields, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'
import type { World } from '../world'
import { bills as quotations } from './stockQuotation'

const [store] = stores

const quotationsOf = (world: World) => quotations.flatMap((resource) => billsOf(world, resource))

/** A line with all quotes for its goods, set to the lowest one. */
function compared(code: string, offers: Fields): Fields {
  // Either pick can be absent; it then becomes `{}`, so spreading it adds nothing and the fields
  // taken from it are undefined instead of failing.
  const { minSeller, sumMinSeller, seller } = offers
  const [min, sumMin] = [minSeller, sumMinSeller].map((quote) => (isFields(quote) ? quote : {}))
  // The order matters: the lowest quote comes after `billLine` so that its price replaces the
  // goods' own, and `seller` follows so that the line keeps the full list of quotes.
  return {
    ...{ ...billLine(code), ...min, seller },
    minSupplier: min?.supplier,
    minPrice: min?.price,
    minNoTaxPrice: min?.noTaxPrice,
    minTaxes: min?.taxes,
    sumMinSupplier: sumMin?.supplier,
    sumMinPrice: sumMin?.price,
    sumMinNoTaxPrice: sumMin?.noTaxPrice,
    sumMinTaxes: sumMin?.taxes,
    ...{ referencePrice: 2.5, priceYOY: 0.065, priceMOM: -0.05 },
  }
}

/** New lines arrive without quotes, so these are copied from the quotation. */
function complete(bill: Bill, world: World): void {
  completeInquiry(bill)
  // An empty array is truthy, so a line that has been given `[]` counts as filled and isn't looked
  // up again.
  for (const line of bill.details.filter(({ seller }) => !seller)) {
    const origin = quotationsOf(world)
      .flatMap(({ details }) => details)
      .find(({ id }) => id === line.preDetailId)
    // Without a matching quotation line the quotes become an empty list, which lets later code
    // treat `seller` as an array.
    line.seller = origin?.seller ?? []
  }
}

/**
 * `filters` replaces the whole object spread from `inquiryStates`, so the inherited filters have
 * to be spread again inside it. Undoing the audit requires `planState` 1, no recheck and
 * `ediInteractionFlag` '0'; once `sendBill` has set that flag to '1', neither `unCheck` nor a
 * second `sendBill` matches its `from`.
 */
const comparisons = defineBill({
  ...inquiryStates,
  server: 'j4',
  resource: 'stockPriceParity',
  rights: 'stockPriceParity',
  answerKey: 'stockPriceParityBills',
  numberPrefix: 'BIJ',
  tells: ['approval'],
  approval: 'sysEnableStockPriceParityApproval',
  todo: { group: '采购管理', code: 'stockPriceParity', name: '采购比价单' },
  filters: {
    ...inquiryStates.filters,
    billState: equals('planState'),
    reCheckState: isOn('reChecked'),
    businessDateStart: dateFrom('quotationDate'),
    businessDateEnd: dateTo('quotationDate'),
    shopId: refersTo('buyer'),
    supplierId: refersTo('seller'),
    goodsBigTypeId: ofBigClass,
    goodsSmallTypeId: ofSmallClass,
    fatherId: refersTo('quotationDTO'),
    hasOrder: isOn('hasOrder'),
  },
  complete,
  operations: {
    ...inquiryOperations('recheck', 'unRecheck'),
    unCheck: { from: { planState: 1, reChecked: false, ediInteractionFlag: '0' }, set: { planState: 0 } },
    refreshStockPriceParity: { edits: true, message: '刷新成功' },
    sendBill: { from: { planState: 1, ediInteractionFlag: '0' }, set: { ediInteractionFlag: '1' } },
  },
  seed: () => [
    {
      shopDTO: store,
      billEmp: '王芳',
      quotationName: '夏季蔬菜比价',
      quotationDate: daysAgo(1),
      validDateBegin: daysAgo(1),
      validDateEnd: daysAgo(-30),
      quotationDTO: { id: 'past', code: 'BJ00000000', quotationName: '夏季蔬菜报价' },
      buyer: [store],
      buyerNum: 1,
      seller: suppliers.slice(0, 2),
      sellerNum: 2,
      details: [
        compared('1101', quotes([quoteOf('p1', 2.8), quoteOf('p2', 2.6)], 'p1')),
        compared('1102', quotes([quoteOf('p1', 3.1), quoteOf('p2', 3.3)], 'p1')),
      ],
    },
  ],
})

export const bills = [comparisons]

/** Returns the suppliers with their quotes for some goods of a quotation; the last supplier has none. */
function quotingSuppliers(call: Call) {
  const { goodsIds, id } = call.fields
  // The ids arrive as one comma-separated text: 'a,b' becomes ['a', 'b'].
  const wanted = String(goodsIds).split(',')
  // An id can name a quotation, a comparison, or the quotation that a comparison was made from, so
  // lines of several bills may come together here.
  const lines = [...quotationsOf(call.world), ...billsOf(call.world, comparisons)]
    .filter((bill) => bill.id === id || (isFields(bill.quotationDTO) && bill.quotationDTO.id === id))
    .flatMap(({ details }) => details)
    .filter(({ goodsDTO }) => isFields(goodsDTO) && wanted.includes(String(goodsDTO.id)))
  // Paging comes first, so quotes are gathered just for the suppliers on the page. A supplier
  // without quotes stays in the answer with an empty `supplierGoodsPrice`. Each quote gets its
  // line's `goodsDTO`, since the flattened list would otherwise not show which goods it is for.
  return page(call, suppliers.slice(0, 3)).map((supplier) => ({
    ...supplier,
    supplierGoodsPrice: lines.flatMap(({ goodsDTO, seller }) =>
      (Array.isArray(seller) ? seller.filter(isFields) : [])
        .filter((quote) => isFields(quote.supplier) && quote.supplier.id === supplier.id)
        .map((quote) => ({ ...quote, goodsDTO })),
    ),
  }))
}

const path = '/accounts/:shop/stockPriceParity'

export const routes: Route[] = [
  {
    path,
    verb: 'GET',
    m: 'getStockPriceParitySupplier',
    answer: (call) => ({ suppliers: quotingSuppliers(call) }),
  },
  {
    path,
    verb: 'GET',
    m: 'getListByKeyword',
    // Bills are cut down to id and name before paging, so `page` sees no other fields.
    answer: (call) => ({
      base: page(
        call,
        quotationsOf(call.world).map(({ id, quotationName }) => ({ id, name: quotationName })),
      ),
    }),
  },
]

import type { BillResource } from './bill'
import { DAY, timeOf } from './clock'
import { goods, goodsClasses } from './data/goods'
import { organisations } from './data/organisations'
import { isFields, Refusal } from './route'
import type { Bill, Fields } from './types'

export type Filter = BillResource['filters'][string]

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/** Matches a field's value. */
export const equals =
  (name: string): Filter =>
  (bill, value) =>
    String(bill[name]) === value

/** Matches a flag, which may be missing or a number. */
export const isOn =
  (name: string): Filter =>
  (bill, value) =>
    Boolean(Number(bill[name] ?? 0)) === (value === '1' || value === 'true')

/** Matches the ids of records in the bill or its lines; `ids` can be several, joined by ",". */
export const refersTo =
  (...names: string[]): Filter =>
  (bill, ids) =>
    [bill, ...bill.details].some((record) =>
      names.some((name) => [record[name]].flat().some((one) => ids.split(',').includes(String(idOf(one))))),
    )

/**
 * Matches the cloud server's source filter: 28 means made by hand, any other value made from another bill.
 */
export const madeByHand =
  (createWay: number): Filter =>
  (bill, source) =>
    (source === '28') === (bill.createWay === createWay)

/**
 * Match dates from, or up to, a date text. "2024-03-05 18:30" is an exact time; a day alone
 * includes the whole day. Bills without the date match too, because lists always filter by arrival
 * date and many bills have none.
 */
export const dateFrom =
  (name: string): Filter =>
  (bill, text) =>
    !bill[name] || Number(bill[name]) >= timeOf(text)
export const dateTo =
  (name: string): Filter =>
  (bill, text) =>
    !bill[name] || Number(bill[name]) < timeOf(text) + (/^[\d-]{10}$/.test(text) ? DAY : 1)

const holdsClass =
  (isWanted: (classId: string, wanted: string) => boolean): Filter =>
  ({ details }, wanted) =>
    details.some(({ goodsDTO }) => {
      const known = goods.find(({ id }) => id === idOf(goodsDTO))
      return known !== undefined && isWanted(known.classId, wanted)
    })
export const ofSmallClass = holdsClass((classId, wanted) => classId === wanted)
export const ofBigClass = holdsClass((classId, wanted) =>
  goodsClasses.some(({ id, smallType }) => id === wanted && smallType.some((small) => small.id === classId)),
)

const areaOf = (shop: unknown) => organisations.find(({ id }) => id === idOf(shop))?.shopAreaId

/** The practice server doesn't know who approves what: every account may approve all waiting bills. */
const waitsForApproval: Filter = ({ viewState }) => viewState === '1'

/** While a bill is in approval, `progress` is the number of the current step. */
export const isInApproval = ({ progress }: Fields): boolean => Number(progress) > 0

/** Filters that the list requests of all families share. */
export const commonFilters: BillResource['filters'] = {
  billState: equals('billState'),
  billStateFlag: (bill, value) => value === '0' || bill.billStateFlag === value,
  reCheckState: equals('billReState'),
  moveState: equals('moveState'),
  weightState: equals('weightState'),
  assignState: equals('assignState'),
  receiveState: equals('receiveState'),
  autoType: equals('autoType'),
  progress: (bill, value) => (value === '1' ? isInApproval(bill) : String(bill.progress) === value),
  viewState: equals('viewState'),
  progressRoleId: waitsForApproval,
  approvalHouseId: waitsForApproval,
  sysBillCode: (bill, text) => String(bill.sysbillCode).includes(text),
  businessDateStart: dateFrom('businessDate'),
  businessDateEnd: dateTo('businessDate'),
  arriveDateStart: dateFrom('arriveDate'),
  arriveDateEnd: dateTo('arriveDate'),
  shopId: refersTo('shopDTO', 'inShopDTO', 'outShopDTO'),
  inShopId: refersTo('inShopDTO'),
  outShopId: refersTo('outShopDTO'),
  shopAreaId: ({ shopDTO }, area) => areaOf(shopDTO) === area,
  rdcId: refersTo('rdcDTO'),
  supplierId: refersTo('supplierDTO'),
  customerId: refersTo('customerDTO'),
  houseId: refersTo('houseDTO', 'inHouseDTO', 'outHouseDTO'),
  inHouseId: refersTo('inHouseDTO'),
  outHouseId: refersTo('outHouseDTO'),
  goodsId: refersTo('goodsDTO'),
  businessType: refersTo('businessTypeDTO'),
  stockEmpId: refersTo('stockEmpDTO'),
  openSupplement: isOn('openSupplement'),
}

const paging = ['start', 'size', 'length', 'paged']

/**
 * Returns the condition for the bills in a list request. Refuses unknown filters, with the
 * name `list` in the message.
 */
export function asked(
  request: unknown,
  filters: BillResource['filters'],
  list: string,
): (bill: Bill) => boolean {
  const wanted = Object.entries(isFields(request) ? request : {}).flatMap(([name, value]) => {
    if (paging.includes(name)) return []
    const fits = filters[name]
    if (!fits) throw new Refusal(`演示服务器没有 ${list} 的筛选条件“${name}”`)
    return value === null || value === '' ? [] : [(bill: Bill) => fits(bill, String(value))]
  })
  return (bill) => wanted.every((fits) => fits(bill))
}

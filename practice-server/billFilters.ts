import type { BillResource } from './bill'
import { DAY, timeOf } from './clock'
import { goods, goodsClasses } from './data/goods'
import { organisations } from './data/organisations'
import { isFields, Refusal } from './route'
import type { Bill, Fields } from './types'

export type Filter = BillResource['filters'][string]

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/** Is a field of the bill the one that is asked for? */
export const equals =
  (name: string): Filter =>
  (bill, value) =>
    String(bill[name]) === value

/** The same for a switch, which may be missing or a number. */
export const isOn =
  (name: string): Filter =>
  (bill, value) =>
    Boolean(Number(bill[name] ?? 0)) === (value === '1' || value === 'true')

/** Is the id that of one of these records, of the bill or of one of its lines? Several ids come joined by ",". */
export const refersTo =
  (...names: string[]): Filter =>
  (bill, ids) =>
    [bill, ...bill.details].some((record) =>
      names.some((name) => [record[name]].flat().some((one) => ids.split(',').includes(String(idOf(one))))),
    )

/** Sources of the cloud server: bills that were made by hand have one `createWay`, all others came of another bill. */
export const madeByHand =
  (createWay: number): Filter =>
  (bill, source) =>
    (source === '28') === (bill.createWay === createWay)

/**
 * From or to a date text: "2024-03-05 18:30" is that very moment, and a day alone ends with the day. Lists are
 * always filtered by the date of arrival, which many bills don't have: those match.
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

/** Nobody keeps who approves what here: whoever is asked for approves all that waits. */
const waitsForApproval: Filter = ({ viewState }) => viewState === '1'

/** A bill in approval is at one of several steps, each with a number. */
export const isInApproval = ({ progress }: Fields): boolean => Number(progress) > 0

/** The filters that the list requests of all families share. */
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

/** Tells the bills that a list request asks for; `list` names the list to who asks for something unknown. */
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

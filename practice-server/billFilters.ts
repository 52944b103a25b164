import type { BillResource } from './bill'
import { DAY, timeOf } from './clock'
import { isFields } from './route'
import type { Bill } from './types'

const same = (name: string) => (bill: Bill, value: string) => String(bill[name]) === value

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/** Is the id that of one of these sub-records, of the bill or of one of its lines? */
const refersTo =
  (...names: string[]) =>
  (bill: Bill, id: string) =>
    [bill, ...bill.details].some((record) => names.some((name) => idOf(record[name]) === id))

const MINUTE = 60_000

/**
 * Compares with a date text such as "2024-03-05 18:30", whose minute is still part of the range, or with a
 * whole day. Lists are always filtered by the date of arrival, which many bills don't have: those match.
 */
const dateFrom = (name: string) => (bill: Bill, text: string) =>
  !bill[name] || Number(bill[name]) >= timeOf(text)
const dateTo = (name: string) => (bill: Bill, text: string) =>
  !bill[name] || Number(bill[name]) < timeOf(text) + (text.includes(' ') ? MINUTE : DAY)

/** The filters that the list requests of all families share. */
export const commonFilters: BillResource['filters'] = {
  billState: same('billState'),
  billStateFlag: (bill, value) => value === '0' || bill.billStateFlag === value,
  reCheckState: same('billReState'),
  planState: same('planState'),
  reChecked: same('reChecked'),
  moveState: same('moveState'),
  billReState: same('billReState'),
  weightState: same('weightState'),
  progress: same('progress'),
  viewState: same('viewState'),
  receiveState: same('receiveState'),
  autoType: same('autoType'),
  ediInteractionFlag: same('ediInteractionFlag'),
  sysBillCode: (bill, text) => String(bill.sysbillCode).includes(text),
  businessDateStart: dateFrom('businessDate'),
  businessDateEnd: dateTo('businessDate'),
  quotationDateStart: dateFrom('quotationDate'),
  quotationDateEnd: dateTo('quotationDate'),
  arriveDateStart: dateFrom('arriveDate'),
  arriveDateEnd: dateTo('arriveDate'),
  shopId: refersTo('shopDTO', 'inShopDTO', 'outShopDTO'),
  inShopId: refersTo('inShopDTO'),
  outShopId: refersTo('outShopDTO'),
  rdcId: refersTo('rdcDTO'),
  supplierId: refersTo('supplierDTO'),
  customerId: refersTo('customerDTO'),
  houseId: refersTo('houseDTO', 'inHouseDTO', 'outHouseDTO'),
  inHouseId: refersTo('inHouseDTO'),
  outHouseId: refersTo('outHouseDTO'),
  goodsId: refersTo('goodsDTO'),
}

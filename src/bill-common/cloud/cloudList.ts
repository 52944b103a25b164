import { compareDate, setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { callApi } from '@/server'
import { goodsRow, numberRow } from '../bill-list/filterRows'
import type { ListFilter, ListTab } from '../bill-list/useBillList'
import type { Named } from '../family'
import type { BillLine } from '../lines'
import { dateRow, lookupRow, type LookupRow, type Row } from '@/ui/rows/rows'
import { isAt, type CloudHeader } from './cloudBill'
import type { CloudFamily } from './cloudFamily'
import { findCentres, findHouses, findSuppliers } from './cloudLookups'

// Shared by the lists of the cloud server's bills.

/** A bill as its family's list shows it. */
export type Listed<Header> = Header & { id: string; checked?: boolean }

/** Returns the server's period for lists. It may have been read days ago, so it ends today at the earliest. */
function periodOf({ businessDateStart: start, businessDateEnd: end }: Record<string, unknown>) {
  const today = setDate()
  return {
    businessDateStart: String(start ?? ''),
    businessDateEnd: end && String(end) < today ? today : String(end ?? ''),
  }
}

/** Returns the parts of a list's definition that follow from its family. */
export function cloudList<Header extends CloudHeader, Line extends BillLine>(
  family: CloudFamily<Header, Line>,
) {
  return {
    family,
    find: (data: object) =>
      callApi<{ storeBills: Listed<Header>[] }>(`${family.operations}.getOrderListData`, { data }).then(
        ({ storeBills }) => storeBills,
      ),
    isAudited: isAt('checked'),
    unfiltered: () => periodOf(store.systemParams),
  }
}

/** For `unfiltered` of lists that start with the cloud server's own period. */
export const openPeriod = () => periodOf(store.systemParamsCld)

/** The tab for the states of the audit and of the second check, in one list of choices. */
export const auditTab: ListTab = {
  type: 'checkAndRecheckStateCld',
  initial: '0',
  body: ({ state, rescheck }) => ({ billStateFlag: state, reCheckState: rescheck }),
}

export interface CloudFilter {
  beginDate?: string
  endDate?: string
  source?: Named
  rdc?: Named
  supplier?: Named
  goods?: Named
  billNo?: string
}

const dayRow = (label: string, field: 'beginDate' | 'endDate') =>
  dateRow<CloudFilter>({ label, field, type: 'date', write: (date) => setDate(date) })

export const dateRows: Row<CloudFilter>[] = [
  { kind: 'show', label: '业务日期' },
  dayRow('起始时间', 'beginDate'),
  dayRow('结束时间', 'endDate'),
]

/** Returns why the form's dates can't be confirmed. */
export const dateRefusal = ({ beginDate = '', endDate = '' }: CloudFilter) =>
  beginDate && endDate && compareDate(beginDate, endDate, true) && '开始日期不能大于结束日期!'

/** `after` adapts the rest of the form when another centre is chosen. */
export const centreRow = (after?: (form: CloudFilter) => unknown) =>
  lookupRow<CloudFilter>({
    label: '配送中心',
    field: 'rdc',
    title: '配送中心检索',
    placeholder: '请选择',
    find: findCentres(),
    after,
  })

/** The row for the way in which the bills were made. */
export const sourceRow = lookupRow<CloudFilter>({
  label: '来源',
  field: 'source',
  title: '来源检索',
  placeholder: '请选择',
  find: (keyword) =>
    callApi<{ baseDataVO: Named[] }>('common.getSourceListData', { data: { keyword } }).then(
      ({ baseDataVO }) => baseDataVO,
    ),
})

const supplierRow = lookupRow<CloudFilter>({
  label: '供货商',
  field: 'supplier',
  title: '供货商检索',
  placeholder: '请选择',
  find: findSuppliers(),
})

/** The row for a warehouse of the chosen centre. */
export const houseRow = <Form extends CloudFilter>(
  label: string,
  field: LookupRow<Form, Named>['field'],
  noCentre = '请先选择配送中心',
  after?: (form: Form) => unknown,
) =>
  lookupRow<Form, Named>({
    label,
    field,
    title: '仓库检索',
    placeholder: '请选择',
    find: (keyword, { rdc }) => findHouses(rdc?.id)(keyword),
    refusal: ({ rdc }) => !rdc?.id && noCentre,
    after,
  })

/** Returns the values that the form starts with, and that 重置 restores. */
export function emptyFilter(): CloudFilter {
  const { businessDateStart, businessDateEnd } = openPeriod()
  return {
    beginDate: businessDateStart,
    endDate: businessDateEnd,
    rdc: undefined,
    goods: undefined,
    billNo: '',
  }
}

/** Returns the request's fields for a confirmed form. Entries without a choice aren't sent. */
export const filterBody = ({ beginDate, endDate, rdc, goods, billNo }: CloudFilter) => ({
  businessDateStart: beginDate,
  businessDateEnd: endDate,
  rdcId: rdc?.id,
  goodsId: goods?.id,
  sysBillCode: billNo || null,
})

export interface PurchaseFilter extends CloudFilter {
  house?: Named
  shop?: Named
}

/** The filter for a centre's purchases. `more` rows follow the supplier. */
export const purchaseFilter = (...more: Row<PurchaseFilter>[]): ListFilter<PurchaseFilter> => ({
  rows: [
    ...dateRows,
    sourceRow,
    centreRow(),
    houseRow<PurchaseFilter>('仓库', 'house'),
    supplierRow,
    ...more,
    goodsRow,
    numberRow,
  ],
  reset: () => ({
    ...emptyFilter(),
    source: undefined,
    house: undefined,
    supplier: undefined,
    shop: undefined,
  }),
  refusal: dateRefusal,
  body: (form) => ({
    ...filterBody(form),
    sourceId: form.source?.id,
    inHouseId: form.house?.id,
    supplierId: form.supplier?.id,
    shopId: form.shop?.id,
  }),
})

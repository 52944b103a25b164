import { compareDate, setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { $qyApi } from '@/server'
import type { Named } from '../family'
import type { BillLine } from '../lines'
import { dateRow, lookupRow, type LookupRow, type Row } from '../rows/rows'
import { isAt, type CloudHeader } from './cloudBill'
import type { CloudFamily } from './cloudFamily'
import { findCentres, findHouses } from './cloudLookups'

// What the lists of the cloud server's bills have in common.

/** A bill as its family's list shows it. */
export type Listed<Header> = Header & { id: string; checked?: boolean }

/** What a list's definition takes from its family. */
export function cloudList<Header extends CloudHeader, Line extends BillLine>(
  family: CloudFamily<Header, Line>,
) {
  return {
    family,
    find: (data: object) =>
      $qyApi<{ storeBills: Listed<Header>[] }>(`${family.operations}.getOrderListData`)({ data }).then(
        ({ storeBills }) => storeBills,
      ),
    isAudited: isAt('checked'),
    unfiltered: () => ({
      businessDateStart: store.systemParams.businessDateStart,
      businessDateEnd: store.systemParams.businessDateEnd,
    }),
  }
}

export interface CloudFilter {
  beginDate?: string
  endDate?: string
  source?: Named
  rdc?: Named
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

/** Why a form with these dates can't be confirmed. */
export const dateRefusal = ({ beginDate = '', endDate = '' }: CloudFilter) =>
  beginDate && endDate && compareDate(beginDate, endDate, true) && '开始日期不能大于结束日期!'

/** `after`: what another centre does to the rest of the form. */
export const centreRow = (after?: (form: CloudFilter) => unknown) =>
  lookupRow<CloudFilter>({
    label: '配送中心',
    field: 'rdc',
    title: '配送中心检索',
    placeholder: '请选择',
    find: findCentres(),
    after,
  })

/** How the bills came about. */
export const sourceRow = lookupRow<CloudFilter>({
  label: '来源',
  field: 'source',
  title: '来源检索',
  placeholder: '请选择',
  find: (keyword) =>
    $qyApi<{ baseDataVO: Named[] }>('common.getSourceListData')({ data: { keyword } }).then(
      ({ baseDataVO }) => baseDataVO,
    ),
})

/** A warehouse of the chosen centre. */
export const houseRow = <Form extends CloudFilter>(label: string, field: LookupRow<Form, Named>['field']) =>
  lookupRow<Form, Named>({
    label,
    field,
    title: '仓库检索',
    placeholder: '请选择',
    find: (keyword, { rdc }) => findHouses(rdc?.id)(keyword),
    refusal: ({ rdc }) => !rdc?.id && '请先选择配送中心',
  })

/** Where the form begins, and what 重置 sets. */
export const emptyFilter = (): CloudFilter => ({
  beginDate: String(store.systemParamsCld.businessDateStart),
  endDate: String(store.systemParamsCld.businessDateEnd),
  rdc: undefined,
  goods: undefined,
  billNo: '',
})

/** What a confirmed form adds to the request. Fields without a choice don't travel. */
export const filterBody = ({ beginDate, endDate, rdc, goods, billNo }: CloudFilter) => ({
  businessDateStart: beginDate,
  businessDateEnd: endDate,
  rdcId: rdc?.id,
  goodsId: goods?.id,
  sysBillCode: billNo || null,
})

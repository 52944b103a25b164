import { compareDate, setDate } from '@/core/pure/dates'
import { $qyApi } from '@/server'
import type { Named } from '../cloudBill'
import { findCentres } from '../cloudLookups'
import { dateRow, lookupRow, type Row } from '../rows/rows'

/** What the filter pages of the cloud server's bills have in common. */
export interface CloudFilter {
  beginDate?: string
  endDate?: string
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

export const hasWrongDates = ({ beginDate = '', endDate = '' }: CloudFilter) =>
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

export const goodsRow = lookupRow<CloudFilter>({
  label: '品项',
  field: 'goods',
  title: '品项检索',
  placeholder: '请选择',
  paged: true,
  find: (keyword, _form, paging) =>
    $qyApi<{ goods: Named[] }>('common.getGoodsListData')({ data: { ...paging, paged: true, keyword } }).then(
      ({ goods }) => goods,
    ),
})

export const numberRow: Row<CloudFilter> = {
  kind: 'text',
  label: '系统单号',
  field: 'billNo',
  placeholder: '请输入系统单号',
}

/** What a confirmed form adds to the request. Fields without a choice don't travel. */
export const filterBody = ({ beginDate, endDate, rdc, goods, billNo }: CloudFilter) => ({
  businessDateStart: beginDate,
  businessDateEnd: endDate,
  rdcId: rdc?.id,
  goodsId: goods?.id,
  sysBillCode: billNo || null,
})

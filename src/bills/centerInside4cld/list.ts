import { setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { batchAudit } from '@/bill-common/bill-list/batchAudit'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { isAt, type Named } from '@/bill-common/cloudBill'
import { dateRow, lookupRow } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { transfer, type TransferHeader } from './family'
import { findBusinessTypes } from './headerRows'

export interface ListedTransfer extends TransferHeader {
  id: string
  checked?: boolean
}

interface Filter {
  beginDate?: string
  endDate?: string
  rdc?: Named
  outHouse?: Named
  inHouse?: Named
  goods?: Named
  businessType?: Named
  billNo?: string
}

const shops = ({ shops: found }: { shops: Named[] }) => found

const findHouses = (keyword: string | null, { rdc }: Filter) =>
  $qyApi<{ shops: Named[] }>('common.getStoreListData', rdc?.id ?? '')({ data: { keyword } }).then(shops)

const house = (label: string, field: 'outHouse' | 'inHouse') =>
  lookupRow<Filter, Named>({
    label,
    field,
    title: '仓库检索',
    placeholder: '请选择',
    find: findHouses,
    refusal: ({ rdc }) => !rdc?.id && '请先选择配送中心',
  })

export const transferList: BillListDefinition<ListedTransfer, Filter> = {
  family: transfer,
  tabs: [
    { type: 'checkStateCld', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'recheckState', initial: null, body: ({ id }) => ({ reCheckState: id }) },
  ],
  find: (data) =>
    $qyApi<{ storeBills: ListedTransfer[] }>('centerInside4cld.getOrderListData')({ data }).then(
      ({ storeBills }) => storeBills,
    ),
  isAudited: isAt('checked'),
  batch: [
    batchAudit({
      right: 'check',
      send: (ids) => $qyApi<{ message?: string }>('centerInside4cld.checkMulity')({ data: { ...ids } }),
    }),
  ],

  unfiltered: () => ({
    businessDateStart: store.systemParams.businessDateStart,
    businessDateEnd: store.systemParams.businessDateEnd,
  }),

  filter: {
    rows: [
      { kind: 'show', label: '业务日期' },
      dateRow({ label: '起始时间', field: 'beginDate', type: 'date', write: (date) => setDate(date) }),
      dateRow({ label: '结束时间', field: 'endDate', type: 'date', write: (date) => setDate(date) }),
      lookupRow({
        label: '配送中心',
        field: 'rdc',
        title: '配送中心检索',
        placeholder: '请选择',
        find: (keyword) =>
          $qyApi<{ shops: Named[] }>('common.getRdcListData')({ data: { keyword } }).then(shops),
        after: (form) => Object.assign(form, { outHouse: undefined, inHouse: undefined, goods: undefined }),
      }),
      house('出库仓库', 'outHouse'),
      house('入库仓库', 'inHouse'),
      lookupRow({
        label: '品项',
        field: 'goods',
        title: '品项检索',
        placeholder: '请选择',
        paged: true,
        find: (keyword, _form, paging) =>
          $qyApi<{ goods: Named[] }>('common.getGoodsListData')({
            data: { ...paging, paged: true, keyword },
          }).then(({ goods }) => goods),
      }),
      lookupRow({
        label: '单据类型',
        field: 'businessType',
        title: '单据类型检索',
        placeholder: '请选择',
        find: findBusinessTypes,
      }),
      { kind: 'text', label: '系统单号', field: 'billNo', placeholder: '请输入系统单号' },
    ],
    reset: () => ({
      beginDate: String(store.systemParamsCld.businessDateStart),
      endDate: setDate(),
      rdc: undefined,
      outHouse: undefined,
      inHouse: undefined,
      goods: undefined,
      billNo: '',
    }),
    refusal({ beginDate = '', endDate = '', outHouse, inHouse }) {
      if (endDate < beginDate) return '开始日期不能大于结束日期!'
      return outHouse?.id !== undefined && outHouse.id === inHouse?.id && '出入库仓库不能相同!'
    },
    body: ({ beginDate, endDate, rdc, outHouse, inHouse, goods, businessType, billNo }) => ({
      businessDateStart: beginDate,
      businessDateEnd: endDate,
      rdcId: rdc?.id,
      outHouseId: outHouse?.id,
      inHouseId: inHouse?.id,
      goodsId: goods?.id,
      businessTypes: businessType?.id,
      sysBillCode: billNo || null,
    }),
  },
}

import { setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { batchAudit } from '@/bill-common/bill-list/batchAudit'
import {
  centreRow,
  dateRows,
  filterBody,
  goodsRow,
  hasWrongDates,
  numberRow,
  type CloudFilter,
} from '@/bill-common/bill-list/cloudFilter'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { isAt, type Named } from '@/bill-common/cloudBill'
import { findHouses } from '@/bill-common/cloudLookups'
import { lookupRow } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { transfer, type TransferHeader } from './family'
import { findBusinessTypes } from './headerRows'

export interface ListedTransfer extends TransferHeader {
  id: string
  checked?: boolean
}

interface Filter extends CloudFilter {
  outHouse?: Named
  inHouse?: Named
  businessType?: Named
}

const house = (label: string, field: 'outHouse' | 'inHouse') =>
  lookupRow<Filter, Named>({
    label,
    field,
    title: '仓库检索',
    placeholder: '请选择',
    find: (keyword, { rdc }) => findHouses(rdc?.id)(keyword),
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
      ...dateRows,
      centreRow((form) => Object.assign(form, { outHouse: undefined, inHouse: undefined, goods: undefined })),
      house('出库仓库', 'outHouse'),
      house('入库仓库', 'inHouse'),
      goodsRow,
      lookupRow({
        label: '单据类型',
        field: 'businessType',
        title: '单据类型检索',
        placeholder: '请选择',
        find: findBusinessTypes,
      }),
      numberRow,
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
    refusal(form) {
      const { outHouse, inHouse } = form
      return (
        hasWrongDates(form) ||
        (outHouse?.id !== undefined && outHouse.id === inHouse?.id && '出入库仓库不能相同!')
      )
    },
    body: (form) => ({
      ...filterBody(form),
      outHouseId: form.outHouse?.id,
      inHouseId: form.inHouse?.id,
      businessTypes: form.businessType?.id,
    }),
  },
}

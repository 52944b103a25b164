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
import { chooseUnscanned } from '@/bill-common/cloudActions'
import { isAt, type Named } from '@/bill-common/cloudBill'
import { findHouses, findSuppliers } from '@/bill-common/cloudLookups'
import { lookupRow } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { centreIn, type CentreInHeader } from './family'

export interface ListedBill extends CentreInHeader {
  id: string
  checked?: boolean
}

interface Filter extends CloudFilter {
  source?: Named
  house?: Named
  supplier?: Named
}

async function auditAll(ids: string[]): Promise<{ message?: string }> {
  const asks = String(store.systemParamsCld.stockIn_unScanItemFlag ?? '0') === '0'
  const choice = asks ? (await chooseUnscanned()).id : undefined
  // A refused audit ends here: the list stays as it is, with its ticks.
  return $qyApi<{ message?: string }>('stockInBill4cld.checkMulity', choice)({ data: { ...ids } })
}

export const centreInList: BillListDefinition<ListedBill, Filter> = {
  family: centreIn,
  tabs: [
    {
      type: 'checkAndRecheckStateCld',
      initial: '0',
      body: ({ state, rescheck }) => ({ billStateFlag: state, reCheckState: rescheck }),
    },
    { type: 'weightStateCld', initial: null, body: ({ id }) => ({ weightState: id }) },
  ],
  find: (data) =>
    $qyApi<{ storeBills: ListedBill[] }>('stockInBill4cld.getOrderListData')({ data }).then(
      ({ storeBills }) => storeBills,
    ),
  isAudited: isAt('checked'),
  batch: [batchAudit({ right: 'check', question: '确定要审核已选择单据吗?', send: auditAll })],

  unfiltered: () => ({
    businessDateStart: store.systemParams.businessDateStart,
    businessDateEnd: store.systemParams.businessDateEnd,
  }),

  filter: {
    rows: [
      ...dateRows,
      lookupRow({
        label: '来源',
        field: 'source',
        title: '来源检索',
        placeholder: '请选择',
        find: (keyword) =>
          $qyApi<{ baseDataVO: Named[] }>('common.getSourceListData')({ data: { keyword } }).then(
            ({ baseDataVO }) => baseDataVO,
          ),
      }),
      centreRow(),
      lookupRow({
        label: '仓库',
        field: 'house',
        title: '仓库检索',
        placeholder: '请选择',
        find: (keyword, { rdc }) => findHouses(rdc?.id)(keyword),
        refusal: ({ rdc }) => !rdc?.id && '请先选择配送中心',
      }),
      lookupRow({
        label: '供货商',
        field: 'supplier',
        title: '供货商检索',
        placeholder: '请选择',
        find: findSuppliers(),
      }),
      goodsRow,
      numberRow,
    ],
    reset: () => ({
      beginDate: String(store.systemParamsCld.businessDateStart),
      endDate: String(store.systemParamsCld.businessDateEnd ?? ''),
      source: undefined,
      rdc: undefined,
      house: undefined,
      supplier: undefined,
      goods: undefined,
      billNo: '',
    }),
    refusal: hasWrongDates,
    body: (form) => ({
      ...filterBody(form),
      sourceId: form.source?.id,
      inHouseId: form.house?.id,
      supplierId: form.supplier?.id,
    }),
  },
}

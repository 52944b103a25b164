import { goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { batchAudit } from '@/bill-common/cloud/batchAudit'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import {
  centreRow,
  cloudList,
  dateRows,
  emptyFilter,
  filterBody,
  dateRefusal,
  houseRow,
  sourceRow,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import { findSuppliers } from '@/bill-common/cloud/cloudLookups'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { centreIn, type CentreInHeader } from './family'
import { unscannedRule } from './params'

interface Filter extends CloudFilter {
  house?: Named
  supplier?: Named
}

async function auditAll(ids: string[]): Promise<{ message?: string }> {
  const rule = unscannedRule()
  const choice = rule === '0' ? await chooseUnscanned(rule) : undefined
  // A refused audit ends here: the list stays as it is, with its ticks.
  return $qyApi<{ message?: string }>('stockInBill4cld.checkMulity', choice)({ data: { ...ids } })
}

export const centreInList: BillListDefinition<Listed<CentreInHeader>, Filter> = {
  ...cloudList(centreIn),
  tabs: [
    {
      type: 'checkAndRecheckStateCld',
      initial: '0',
      body: ({ state, rescheck }) => ({ billStateFlag: state, reCheckState: rescheck }),
    },
    { type: 'weightStateCld', initial: null, body: ({ id }) => ({ weightState: id }) },
  ],
  batch: [batchAudit(centreIn, { question: '确定要审核已选择单据吗?', send: auditAll })],

  filter: {
    rows: [
      ...dateRows,
      sourceRow,
      centreRow(),
      houseRow<Filter>('仓库', 'house'),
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
    reset: () => ({ ...emptyFilter(), source: undefined, house: undefined, supplier: undefined }),
    refusal: dateRefusal,
    body: (form) => ({
      ...filterBody(form),
      sourceId: form.source?.id,
      inHouseId: form.house?.id,
      supplierId: form.supplier?.id,
    }),
  },
}

import { goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import {
  auditTab,
  centreRow,
  cloudList,
  dateRefusal,
  dateRows,
  emptyFilter,
  filterBody,
  houseRow,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { stockApplyBill4cld, type Header } from './family'

interface Filter extends CloudFilter {
  house?: Named
}

export const listDefinition: BillListDefinition<Listed<Header>, Filter> = {
  ...cloudList(stockApplyBill4cld),
  tabs: [auditTab, { type: 'assignStateCld', initial: null, body: ({ id }) => ({ assignState: id }) }],
  batch: [auditTicked(stockApplyBill4cld)],

  filter: {
    rows: [...dateRows, centreRow(), houseRow<Filter>('仓库', 'house'), goodsRow, numberRow],
    reset: () => ({ ...emptyFilter(), house: undefined }),
    refusal: dateRefusal,
    body: (form) => ({ ...filterBody(form), inHouseId: form.house?.id }),
  },
}

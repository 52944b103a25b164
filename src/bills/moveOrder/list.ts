import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  goodsRow,
  j4List,
  numberRow,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { moveOrder } from './family'
import { dateLabel, moveStates, type TransferHeader, type TransferLine } from './record'
import { sideRows } from '@/bill-common/j4/transfers/sides'

export interface ListedTransfer extends TransferHeader {
  id: string
  checked?: boolean
  detailCount?: number
  sumAmount?: number
}

export const transferList = (): BillListDefinition<ListedTransfer, J4Form> => ({
  ...j4List<TransferHeader, TransferLine, ListedTransfer>(moveOrder, {
    tabs: [
      auditTab,
      stateTab(
        '调拨状态',
        'moveState',
        moveStates.map((name, code) => ({ id: String(code), name })),
      ),
    ],
    periods: [businessPeriod(dateLabel())],
    rows: [sideRows.outShop(), sideRows.inShop(), sideRows.inHouse('houseId'), goodsRow, numberRow],
  }),
  batch: [auditTicked(moveOrder)],
})

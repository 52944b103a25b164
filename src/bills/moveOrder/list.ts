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
import { dateLabel, moveStates, type Header, type Line } from './record'
import { sideRows } from '@/bill-common/j4/transfers/sides'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
  sumAmount?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(moveOrder, {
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

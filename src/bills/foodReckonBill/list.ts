import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  auditTab,
  auditTicked,
  entryRow,
  j4List,
  numberRow,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { foodReckonBill } from './family'
import { findStores } from './lookups'
import type { Header } from './record'

export interface Listed extends Header {
  id: string
  reckonDateCount?: number
  /** The store orders made from the forecast. */
  undownBillDTOS?: { sysBillCode?: string }[] | null
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List(foodReckonBill, {
    tabs: [
      auditTab,
      stateTab('已生成订货单', 'hasOrder', [
        { id: '1', name: '是' },
        { id: '0', name: '否' },
      ]),
    ],
    periods: [
      // Misspelt on the server.
      { label: '创建日期', begin: 'createDateStart', end: 'createateEnd' },
      { label: '预估日期', begin: 'reckonDateStart', end: 'reckonDateEnd' },
    ],
    rows: [
      entryRow('门店', 'shopId', '门店检索', {
        find: (keyword, _form, paging) => findStores(keyword, paging),
      }),
      numberRow,
    ],
  }),
  batch: [auditTicked(foodReckonBill, { reloadsRefused: true })],
})

import { $qySysAuth } from '@/core/state/auth'
import type { LineIcon } from '@/bill-common/line-list/LineList.vue'
import { searchLines } from '@/bill-common/line-list/linePopups'
import { lineCell } from './lineCell'
import { can, isEditorLocked, type StockInBill, type StockInHeader } from './record'

interface Tool extends LineIcon {
  shown?: boolean
}

/** Bills made from an order have the order's lines, unless the server lets users add to them. */
export const mayAddLines = ({ fatherId }: StockInHeader): boolean =>
  can('add') && can('editAmount') && (!fatherId || $qySysAuth('shopStockInBill.SysEnableAutoShopInAddDetail'))

/** The icons above the lines. Each opens a popup on a copy of them and takes over what it gives back. */
export function lineTools(bill: StockInBill): LineIcon[] {
  const tools: Tool[] = [
    {
      icon: 'search',
      label: '搜索品项',
      async tap() {
        bill.lines = await searchLines(bill.lines, {
          cell: lineCell(bill),
          disabled: isEditorLocked(bill.header),
        })
      },
    },
  ]
  return tools.filter(({ shown = true }) => shown)
}

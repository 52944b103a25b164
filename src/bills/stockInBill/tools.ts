import { $qySysAuth } from '@/core/state/auth'
import type { LineIcon } from '@/bill-common/line-list/LineList.vue'
import { runSteps } from '@/bill-common/actions'
import { scanByCamera } from './cameraScan'
import { scanByInfrared } from './infraredScan'
import { editStockInHouses } from './itemPicker'
import { searchStockInLines } from './lineSearch'
import { can, isFromHecaitong, type StockInBill, type StockInHeader } from './record'
import { checkHeader, createAtOnce, saveAtOnce } from './steps'

interface Tool extends LineIcon {
  shown?: boolean
}

/** Bills made from an order have the order's lines, unless the server lets users add to them. */
export const mayAddLines = ({ fatherId }: StockInHeader): boolean =>
  can('add') && can('editAmount') && (!fatherId || $qySysAuth('shopStockInBill.SysEnableAutoShopInAddDetail'))

/** Lets the user pick goods for a bill whose header is complete. */
export async function addLines(bill: StockInBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await editStockInHouses(bill)
}

/** The icons above the lines. Each opens a popup on a copy of them and takes over what it gives back. */
export function lineTools(bill: StockInBill): LineIcon[] {
  const { header } = bill
  const tools: Tool[] = [
    {
      icon: 'photograph',
      label: '扫码入库',
      shown: bill.isEditable() && mayAddLines(header),
      async tap() {
        await runSteps(bill, [checkHeader])
        bill.lines = await scanByCamera(bill)
      },
    },
    {
      icon: 'scan',
      label: '红外扫码',
      shown:
        bill.isEditable() && ['add', 'editAmount', 'scanBarCodesPDA'].every(can) && !isFromHecaitong(header),
      async tap() {
        if (!bill.id) await runSteps(bill, [checkHeader])
        bill.lines = await scanByInfrared(bill)
        // What was counted is not left to a later save.
        await runSteps(bill, bill.id ? saveAtOnce : createAtOnce)
      },
    },
    {
      icon: 'add-o',
      label: '添加品项',
      shown: bill.isEditable() && mayAddLines(header),
      tap: () => addLines(bill),
    },
    {
      icon: 'search',
      label: '搜索品项',
      async tap() {
        bill.lines = await searchStockInLines(bill)
      },
    },
  ]
  return tools.filter(({ shown = true }) => shown)
}

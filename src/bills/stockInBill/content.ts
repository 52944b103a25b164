import { $qySysAuth } from '@/core/state/auth'
import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { netTotal } from '@/bill-common/j4/figures/netTotal'
import { removeEmptied } from '@/bill-common/lines'
import { scanByCamera } from './cameraScan'
import { headerTabs, stockInLabels } from './headerRows'
import { scanByInfrared } from './infraredScan'
import { editStockInHouses } from './itemPicker'
import { lineCell } from './lineCell'
import { searchBill } from './lineSearch'
import { can, isFromOrderingSystem, type Bill, type Header, type Line } from './record'
import { checkHeader, createAtOnce, saveAtOnce } from './steps'

/** Bills made from an order have the order's lines; more can be added only with a server parameter. */
const mayAddLines = ({ fatherId }: Header): boolean =>
  can('add') && can('editAmount') && (!fatherId || $qySysAuth('shopStockInBill.SysEnableAutoShopInAddDetail'))

/** Lets the user pick goods, once the header is complete. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await editStockInHouses(bill)
}

async function scanWithPhone(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await scanByCamera(bill)
}

/** Saves at once, so that no count is lost. */
async function scanWithHandheld(bill: Bill): Promise<void> {
  if (!bill.id) await runSteps(bill, [checkHeader])
  bill.lines = await scanByInfrared(bill)
  await runSteps(bill, bill.id ? saveAtOnce : createAtOnce)
}

async function search(bill: Bill): Promise<void> {
  bill.lines = await searchBill(bill)
}

export function contentOf(bill: Bill): ContentDefinition<Header, Line> {
  const takesLines = () => bill.isEditable() && mayAddLines(bill.header)
  const takesScans = () =>
    bill.isEditable() &&
    can('add') &&
    can('editAmount') &&
    can('scanBarCodesPDA') &&
    !isFromOrderingSystem(bill.header)

  return {
    tabs: headerTabs(bill),
    states: () => stockInLabels(bill),
    cell: lineCell(bill),
    summary: () => can('seeNoTaxMoney') && netTotal(bill.lines, 'inMoney'),
    icons: () => [
      { icon: 'scanByCamera', label: '扫码入库', shown: takesLines(), tap: () => scanWithPhone(bill) },
      { icon: 'scanByHandheld', label: '红外扫码', shown: takesScans(), tap: () => scanWithHandheld(bill) },
      { icon: 'addGoods', label: '添加品项', shown: takesLines(), tap: () => addLines(bill) },
      { icon: 'search', label: '搜索品项', tap: () => search(bill) },
    ],
    canDelete: () => can('delDetail'),
    remove: removeEmptied('busUnitInAmount'),
  }
}

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/cloud/cloudBill'
import { purchaseReasons } from '@/bill-common/cloud/inBoundHeader'
import { inBoundLines } from '@/bill-common/cloud/inBoundLines'
import { editHouses } from '@/bill-common/line-list/linePopups'
import { scanIntoHouse } from '@/bill-common/scan/scanIntoHouse'
import { cameraFor } from './cameraScan'
import { stockInBill4cld, isHandMade, type Bill, type Header, type Line } from './family'
import { goodsPicker } from './goods'
import { headerTabs, isHeaderOpen } from './headerRows'
import { lineCell } from './lineRules'
import { scanFor } from './searchScan'

const lines = inBoundLines(stockInBill4cld, {
  title: '编辑中心采购入库单明细',
  reasons: purchaseReasons,
  cell: lineCell,
  picker: goodsPicker,
  allowsSame: () => stockInBill4cld.can('inputMultipleDetails'),
  keepsHouses: ({ fatherId }) => Boolean(fatherId),
  search: (header) => ({
    fields: 'code,name,pinYin,barCode',
    codes: header.id ? { way: 'single', take: scanFor(header) } : undefined,
  }),
})
export const { addLines } = lines

async function scan(bill: Bill): Promise<void> {
  await lines.checkHeader(bill)
  const edit = await editHouses(bill.lines, {
    ...lines.housesOf(bill),
    title: '编辑中心采购入库单明细-扫码',
    addText: '添加仓库',
    offersNewOnly: true,
    fill: (house, held) => scanIntoHouse(house, held, cameraFor(bill.header)),
  })
  bill.lines = edit.lines
}

export function contentOf(bill: Bill): ContentDefinition<Header, Line> {
  /** Bills that weren't made by hand accept further lines only if they have a business type. */
  const takesLines = () =>
    bill.isEditable() && (isHandMade(bill.header) || Boolean(bill.header.businessTypeDTO))

  return {
    ...lines.contentOf(bill),
    tabs: headerTabs(bill),
    states: stateLabels,
    isHeaderOpen: () => isHeaderOpen(bill),
    icons: () => [
      { icon: 'addGoods', label: '添加品项', shown: takesLines(), tap: () => addLines(bill) },
      { icon: 'scanByCamera', label: '扫码添加', shown: takesLines(), tap: () => scan(bill) },
      { icon: 'search', label: '搜索品项', tap: () => lines.search(bill) },
    ],
  }
}

import { billFamilies } from '@/core/pure/billFamilies'
import { readNumber } from '@/core/pure/numbers'
import { $qyAuth } from '@/core/state/auth'
import { refuseWhileOpen, type Refusal } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { importCell } from '@/bill-common/j4/lines/importCell'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { importReceipt, receivedFigures } from '@/bill-common/j4/returns/importReceipt'
import { returnCell, returnEditorRows } from '@/bill-common/j4/returns/returnCell'
import { houseOf, type ReturnHeader, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { isSearchClosed, searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { money } from './family'
import { hasSupplier, headerTabs } from './headerRows'
import type { Bill } from './record'

const editorRows = returnEditorRows()

const lineCell = (bill: Bill) =>
  returnCell<ReturnLine>({
    money,
    editorRows,
    isClosed: () => !bill.isEditable(),
    changesUnit: () => true,
  })

/** Header fields that a new bill needs before receipts can be searched. */
const missing = (): Refusal<ReturnHeader>[] => [
  { applies: ({ id, shopDTO }) => !id && !shopDTO?.id, message: '请选择所属门店！' },
  { applies: ({ id, rdcDTO }) => !id && !rdcDTO?.id, message: '请选择配送中心！' },
  {
    applies: ({ id, supplierDTO }) => !id && hasSupplier() && !supplierDTO?.id,
    message: '请先选择供货商!',
    toast: 'fail',
  },
]

/** Imports lines from a receipt of goods that came through the centre. */
export async function importLines(bill: Bill): Promise<void> {
  refuseWhileOpen(missing())(bill, {})
  await importReceipt(bill, {
    resource: billFamilies.shopStraightRtnBill.resource,
    of: ({ shopDTO, rdcDTO, supplierDTO }) => ({
      shopId: shopDTO?.id,
      rdcId: rdcDTO?.id,
      supplierId: supplierDTO?.id,
    }),
    cell: importCell({
      label: '入库数量：',
      amount: 'busUnitInAmount',
      assistLabel: '入库辅助数量：',
      seesMoney: () => $qyAuth('shopStraightInBill.seeWithTaxMoney'),
    }),
    rounded: receivedFigures,
    copiesFurther: true,
    take(ticked) {
      const isMissing = ticked.some(({ busUnitInAmount }) => readNumber(busUnitInAmount) === 0)
      return isMissing ? refuse('数量为0的品项不能导入！', 'fail') : ticked
    },
  })
}

const remove = removeEmptied<ReturnLine>('busUnitOutAmount')

const search = (bill: Bill): Promise<ReturnLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    remove,
    keepsTicks: true,
    disabled: isSearchClosed(bill),
  })

export const contentOf = (bill: Bill): ContentDefinition<ReturnHeader, ReturnLine> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    { icon: 'import', label: '导入单据', shown: bill.isEditable(), tap: () => importLines(bill) },
    searchIcon(bill, search),
  ],
  canDelete: () => true,
  remove,
})

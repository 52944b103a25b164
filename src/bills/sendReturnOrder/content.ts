import { billFamilies } from '@/core/pure/billFamilies'
import { refuseWhileOpen } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { importCell } from '@/bill-common/j4/lines/importCell'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { importReceipt, receivedFigures } from '@/bill-common/j4/returns/importReceipt'
import { returnCell, returnEditorRows } from '@/bill-common/j4/returns/returnCell'
import { houseOf, returnMoney } from '@/bill-common/j4/returns/returnLine'
import { isSearchClosed, searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { show, type Row } from '@/ui/rows/rows'
import { getCustomDate } from '@/core/pure/dates'
import { $qyAuth } from '@/core/state/auth'
import { headerTabs } from './headerRows'
import type { Header, Line, Bill } from './record'

export const receivedCell = importCell({
  label: '采购数量：',
  amount: 'busUnitInAmount',
  assistLabel: '辅助数量：',
  seesMoney: () => $qyAuth('shopDirectInBill.seeWithTaxMoney'),
})

const editorRows: Row<Line>[] = returnEditorRows<Line>({
  more: [
    show('含税金额', ({ outMoneyWithTax }) => outMoneyWithTax),
    show('生产日期', ({ productDate }) => productDate),
  ],
})

const lineCell = (bill: Bill) =>
  returnCell<Line>({ money: returnMoney<Line>(), editorRows, isClosed: () => !bill.isEditable() })

/** Imports lines from a recent direct receipt. */
export async function importLines(bill: Bill): Promise<void> {
  refuseWhileOpen<Header>([
    { applies: ({ id, shopDTO }) => !id && !shopDTO?.id, message: '请选择退货机构！' },
    { applies: ({ id, supplierDTO }) => !id && !supplierDTO?.id, message: '请选择供货商！' },
  ])(bill, {})
  await importReceipt(bill, {
    resource: billFamilies.sendReturnOrder.resource,
    of: ({ shopDTO, supplierDTO }) => ({ shopId: shopDTO?.id, supplierId: supplierDTO?.id }),
    range: () => ({ begin: getCustomDate(-7).getTime(), end: Date.now() }),
    cell: receivedCell,
    rounded: receivedFigures,
    copiesFurther: true,
  })
}

const remove = removeEmptied<Line>('busUnitAmount')

const search = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    ticked: false,
    remove,
    disabled: isSearchClosed(bill),
  })

/** `isPrepared`: the return was started from a receipt, whose store can't be changed. */
export const contentOf = (bill: Bill, isPrepared = false): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill, isPrepared),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  foldsHouses: isPrepared,
  icons: () => [
    { icon: 'import', label: '导入单据', shown: bill.isEditable(), tap: () => importLines(bill) },
    searchIcon(bill, search),
  ],
  canDelete: () => true,
  remove,
})

import { billFamilies } from '@/core/pure/billFamilies'
import { refuseWhileOpen, type Refusal } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { inEdition } from '@/bill-common/editions'
import { importCell } from '@/bill-common/j4/lines/importCell'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { pictureHeading, weightRows } from '@/bill-common/j4/lines/lineRows'
import { importReceipt, receivedFigures } from '@/bill-common/j4/returns/importReceipt'
import { returnCell, returnEditorRows } from '@/bill-common/j4/returns/returnCell'
import { houseOf, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { isSearchClosed, searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { money } from './family'
import { headerTabs } from './headerRows'
import { can, type Header, type Bill } from './record'

const seeing = { price: 'seePrice', money: 'noTaxOutmoney', taxMoney: 'taxAmount', rate: 'taxRete' } as const

const editorRows = returnEditorRows({
  sees: (figure) => can(seeing[figure]),
  scale: [...weightRows, pictureHeading],
})

const lineCell = (bill: Bill) =>
  returnCell<ReturnLine>({
    money,
    editorRows,
    isClosed: () => !bill.isEditable(),
    locks: weighedLocks,
    seesMoney: () => can('taxOutmoney'),
    changesUnit: (line) => Boolean(store.systemParams.sysUniformDistribution) && !isWeighed(line),
  })

const lacksDepartment: Refusal<Header> = {
  applies: ({ departmentDTO }) => inEdition('ED_HAZEL') && !departmentDTO?.id,
  message: '请选择部门！',
}

/** Header fields that a new bill needs before receipts can be searched. */
const missing: Refusal<Header>[] = [
  { applies: ({ id, shopDTO }) => !id && !shopDTO?.id, message: '请选择退货机构！' },
  { applies: ({ id, rdcDTO }) => !id && !rdcDTO?.id, message: '请选择配送中心！' },
  lacksDepartment,
]

/** Imports lines from a receipt of goods that the centre has shipped. */
export async function importLines(bill: Bill): Promise<void> {
  refuseWhileOpen(missing)(bill, {})
  await importReceipt(bill, {
    resource: billFamilies.uniformDistributionRtnBill.resource,
    of: ({ shopDTO, rdcDTO }) => ({ shopId: shopDTO?.id, rdcId: rdcDTO?.id }),
    cell: importCell({
      label: '入库数量：',
      amount: 'busUnitInAmount',
      assistLabel: '辅助数量：',
      seesMoney: () => $qyAuth('distributionInBill.seewithtaxmoney'),
    }),
    rounded: [...receivedFigures, 'taxPrice'],
  })
}

const search = (bill: Bill): Promise<ReturnLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    keepsTicks: true,
    disabled: isSearchClosed(bill),
  })

export const contentOf = (bill: Bill): ContentDefinition<Header, ReturnLine> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    { icon: 'import', label: '导入单据', shown: bill.isEditable(), tap: () => importLines(bill) },
    searchIcon(bill, search),
  ],
  canDelete: () => true,
})

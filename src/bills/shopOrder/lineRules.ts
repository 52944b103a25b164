import { inEdition } from '@/bill-common/editions'
import { assistAmountRow, refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { specOf, type CellDefinition } from '@/bill-common/line-list/cell'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { lookUp } from '@/ui/popups/lookUp'
import { show, type Row, type ShowRow } from '@/ui/rows/rows'
import { taxText } from '@/bill-common/taxes'
import { store } from '@/core/state/store'
import { followMain, isAttached, removeWithAttached } from './attachedGoods'
import { amount, changeAmount, changeAssist, hasAmount } from './figures'
import { refuseAmount, wrongAmount } from './limits'
import { can, houseOf, isOn, type Bill, type Line } from './record'
import { findDirectSuppliers, findLimits } from './requests'

const supplyWays: Partial<Record<string, string>> = { '0': '统配', '1': '直配', '2': '直送', '3': '直通' }

const usesAssist = () => Boolean(store.systemParams.sysOpenAssistUnitAmount)

const seen = (
  shown: (line: Line) => boolean,
  label: string,
  text: (line: Line) => unknown,
): ShowRow<Line> => ({ ...show(label, text), shown })

const seesPrices = () => can('showReferenceMoney')

const editorRows = (shopId?: string): Row<Line>[] => [
  seen(
    () => can('goodsSize'),
    '品项规格',
    ({ goodsDTO }) => goodsDTO?.spec,
  ),
  show('订货单位', ({ unitDTO }) => unitDTO?.name),
  show('实际分派数量', ({ assignAmount }) => assignAmount),
  seen(usesAssist, '实际分派辅助数量', ({ assistUnitAssignAmount }) => assistUnitAssignAmount),
  seen(usesAssist, '当前辅助库存数', ({ storeAmountAssistUnit }) => storeAmountAssistUnit),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  seen(seesPrices, '参考税率', ({ consultTax }) => taxText(consultTax)),
  seen(seesPrices, '参考税额', ({ consultTaxMoney }) => consultTaxMoney),
  seen(seesPrices, '参考含税单价', (line) => (hasAmount(line) ? line.consultTaxPrice : 0)),
  seen(seesPrices, '参考含税金额', ({ consultMoneyWithTax }) => consultMoneyWithTax),
  seen(
    () => can('storeShow'),
    '当前库存',
    ({ storeAmount }) => storeAmount,
  ),
  seen(
    ({ assistUnitOrderAmount }) => usesAssist() && (assistUnitOrderAmount ?? -1) >= 0,
    '当前辅助库存',
    ({ assistUnitOrderAmount }) => assistUnitOrderAmount,
  ),
  show('配送属性', ({ dispatchAttr }) => supplyWays[dispatchAttr ?? '']),
  {
    ...show('供货商', ({ expectSupplierDTO }) => expectSupplierDTO?.name),
    shown: () => isOn('directSelectSup'),
    disabled: ({ dispatchAttr }) => dispatchAttr !== '2',
    async tap(line) {
      line.expectSupplierDTO = await lookUp({
        title: '供货商检索',
        find: (keyword, paging) => findDirectSuppliers(line, shopId, keyword, paging),
      })
    },
  },
]

const locks: LineLocks<Line> = { amount: isAttached }

interface OrderCell {
  /** The lines that contain the attached goods; by default those of the order. */
  lines?: Line[]
  /** True: uses the limits that came with the line instead of reading them again. */
  keepsLimits?: boolean
  /** True: shows the price even without an amount. */
  isOffered?: boolean
}

/** The cell of a line, in the order and its search. Reads the limits again before each typing of an amount. */
export function lineCell(
  bill: Bill,
  { lines, keepsLimits, isOffered }: OrderCell = {},
): CellDefinition<Line> {
  return {
    locks,
    isPart: isAttached,
    rows: [
      { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
      {
        label: '参考非税单价：',
        text: (line) => (isOffered || hasAmount(line) ? line.consultPrice : 0),
        shown: seesPrices,
      },
      { label: '参考非税金额：', text: ({ consultMoney }) => consultMoney, shown: seesPrices },
      {
        label: '',
        field: amount,
        unit: ({ unitDTO }) => unitDTO?.name,
        aside: (line) => (can('goodsSize') ? specOf(line) : undefined),
        locked: locks.amount,
        change: changeAmount,
      },
      assistAmountRow<Line>({ locked: locks.amount, change: changeAssist }),
      {
        label: '归属附属物:',
        text: ({ attachGoods }) => attachGoods?.name,
        shown: ({ attachGoods }) => inEdition('ED_BIRCH') && Boolean(attachGoods),
      },
    ],
    async enter(line, field) {
      if (field === amount && !keepsLimits) bill.showFound(line, await findLimits(line, bill.header))
    },
    async leave(line, field, before) {
      const wrong = wrongAmount(line)
      // An emptied second amount may have set the amount to 0, too. Only goods that may stay at 0 need neither.
      if (field !== amount) await refuseLackingAssist(line, wrong ? undefined : amount)
      refuseAmount(wrong, new WrongAmount(amount))
      await refuseLackingAssist(line, amount)
      // Attached lines don't follow each keystroke: the 4 of 45 may be too little for them, and delete them.
      if (before && before[amount] !== line[amount]) {
        followMain(lines ?? bill.lines, line, { isReversed: lines !== undefined })
      }
    },
    edit: (line) =>
      editLineCopy(line, editorRows(bill.header.shopDTO?.id), { disabled: !bill.isEditable('editor') }),
  }
}

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: ({ lines }) => lineCell(bill, { lines, keepsLimits: true }),
    remove: removeWithAttached,
    houseOf,
    canDelete: true,
    disabled: isSearchClosed(bill),
  })

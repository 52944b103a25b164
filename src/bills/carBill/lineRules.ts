import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { weightRows } from '@/bill-common/j4/lines/lineRows'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { lookUp } from '@/ui/popups/lookUp'
import { round } from '@/bill-common/round'
import { dateRow, lookupRow, show, type Row } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import { findBomPage, findTeams } from './lookups'
import { editMaterials } from './materials/editMaterials'
import { isAudited, type Bill, type Header, type Line } from './record'
import { changeAssistOutput, changeOutput, changeOutputUnit, takeBom } from './rules'

async function chooseBom(header: Header, line: Line): Promise<void> {
  const bom = await lookUp({
    title: '请选择Bom',
    find: (keyword, paging) => findBomPage(header, line, keyword, paging),
  })
  if (bom.id === line.bomDTO?.id) return
  await showConfirm({ message: '更改BOM会清空之前对应的BOM明细,是否继续?' })
  takeBom(line, bom)
}

function editorRows(header: Header): Row<Line>[] {
  /** A row that stays empty until the audit: the server calculates its value then. */
  const audited = (label: string, text: (line: Line) => unknown) =>
    show<Line>(label, (line) => (isAudited(header) ? text(line) : ''))

  return [
    show('成品编号', ({ goodsDTO }) => goodsDTO?.code),
    {
      ...show('BOM名称', ({ bomDTO }) => bomDTO?.name),
      tap: (line) => chooseBom(header, line),
    },
    audited('单价', ({ price }) => price),
    audited('金额', ({ sumMoney }) => sumMoney),
    audited('产出金额', ({ factMoney }) => factMoney),
    dateRow({ label: '生产日期', field: 'produceDate' }),
    { kind: 'number', label: '加工费', field: 'processingFee' },
    audited('计划数量', ({ planCount }) => planCount),
    audited('计划金额', ({ planMoney }) => planMoney),
    ...weightRows.filter(({ label }) => label !== '称重状态'),
    lookupRow({
      label: '加工班组',
      field: 'teamDTO',
      title: '请选择加工班组',
      find: (keyword, line) => findTeams(header, line, keyword),
    }),
    show('计件费用', ({ pieceMoney }) => pieceMoney),
    {
      ...show('计划辅助数量', ({ assistUnitPlanAmount }) => round(assistUnitPlanAmount)),
      shown: ({ assistUnit }) => Boolean(store.systemParams.sysOpenAssistUnitAmount && assistUnit),
    },
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ]
}

/** The cell of finished goods, in the bill and in its line search. */
export const finishedCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    { label: '金额：￥', text: ({ sumMoney }) => sumMoney },
    {
      ...usualAmount,
      field: 'factCount',
      change: changeOutput,
      changeUnit: unlessZero('factCount', async (line) => changeOutputUnit(line, await chooseUnit(line))),
    },
    assistAmountRow({ change: changeAssistOutput }),
    { label: '', text: () => '查看BOM明细>', view: (line) => editMaterials(line, bill.header) },
  ],
  leave: needAmounts('factCount', '数量不能为0!'),
  edit: (line) => editLineCopy(line, editorRows(bill.header), { disabled: !bill.isEditable() }),
})

/** Opens the line search. Materials opened there belong to its copy of the lines, not to the bill. */
export function searchBill(bill: Bill): Promise<Line[]> {
  return searchLines(bill.lines, {
    cell: finishedCell(bill),
    disabled: isSearchClosed(bill),
    canDelete: true,
    remove: removeEmptied('factCount'),
  })
}

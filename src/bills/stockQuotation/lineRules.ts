import { findUnits } from '@/bill-common/j4/lookups'
import { toLookAt, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import {
  chooseUnit,
  editLineCopy,
  findItemUnits,
  isSearchClosed,
  searchLines,
} from '@/bill-common/line-list/linePopups'
import { show, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { canEdit } from './family'
import { final, inquiry, latest, pricesInSteps, type Bill, type Line } from './record'

type Step = 'final' | 'inquiry'

/** The prices of one pricing step. They can only be typed if the customer prices in steps. */
function stepRows(name: string, step: Step): Row<Line>[] {
  const pair = { final, inquiry }[step]
  const disabled = () => !pricesInSteps()
  return [
    {
      kind: 'number',
      label: `${name}非税单价`,
      field: `${step}Price` as const,
      disabled,
      change: pair.followNet,
    },
    {
      ...show<Line>(`${name}税率`, (line) => taxText(line[`${step}Taxes`])),
      disabled,
      tap: async (line) => pair.changeRate(line, await chooseTax(line[`${step}Taxes`])),
    },
    {
      kind: 'number',
      label: `${name}含税单价`,
      field: `${step}PriceWithTax` as const,
      disabled,
      change: pair.followGross,
    },
  ]
}

const editorRows: Row<Line>[] = [
  show('品项大类', ({ goodsBigDTO }) => goodsBigDTO?.name),
  show('品项小类', ({ goodsSmallDTO }) => goodsSmallDTO?.name),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('参考非税单价', ({ referencePrice }) => referencePrice),
  show('参考税率', ({ referenceTaxes }) => referenceTaxes),
  show('参考含税单价', ({ referencePriceWithTax }) => referencePriceWithTax),
  ...stepRows('最终', 'final'),
  ...stepRows('询价', 'inquiry'),
]

const latestRow = (
  label: string,
  field: 'price' | 'priceWithTax',
  change: (line: Line) => unknown,
): AmountRow<Line> => ({ label, field, locked: pricesInSteps, change })

/** The cell of a line, in the bill or in its search. The search offers the units of the organisation's own list. */
export const lineCell = (bill: Bill, isSearch = false): CellDefinition<Line> => ({
  rows: [
    latestRow('最新非税单价：￥', 'price', latest.typeNet),
    latestRow('最新含税单价：￥', 'priceWithTax', latest.typeGross),
    {
      label: '税率：',
      text: ({ taxes }) => taxText(taxes),
      tap: async (line) => latest.changeRate(line, await chooseTax(line.taxes)),
    },
    {
      label: '拦标含税价：￥',
      field: 'bidPriceWithTax',
      shown: () => Boolean(store.systemParams.stockQuotationBidPrice),
      // On a stored bill, the value comes from the requisition.
      locked: () => !isSearch && Boolean(bill.id && bill.header.fatherId),
    },
    {
      label: '',
      text: ({ goodsDTO, unitDTO }) => [goodsDTO?.spec, unitDTO?.name].filter(Boolean).join(' '),
      async tap(line) {
        const find = () => (isSearch ? findUnits(line, bill.header.shopDTO?.id) : findItemUnits(line))
        const unit = await chooseUnit(line, find)
        latest.scale(line, unitFactor(unit, line.unitDTO))
        line.unitDTO = unit
      },
    },
  ],
  edit: (line) => editLineCopy(line, editorRows, { disabled: !canEdit(bill, 'editor'), isBare: true }),
})

export function searchBill(bill: Bill): Promise<Line[]> {
  const cell = lineCell(bill, true)
  const takesLines = bill.isEditable()
  return searchLines(bill.lines, {
    // While the suppliers work on their quotes, only the line editor is open.
    cell: takesLines ? cell : { ...toLookAt(cell), edit: cell.edit },
    canDelete: takesLines,
    disabled: isSearchClosed(bill) || !canEdit(bill, 'editor'),
  })
}

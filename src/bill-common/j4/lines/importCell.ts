import { store } from '@/core/state/store'
import { specRow, type CellDefinition } from '../../line-list/cell'
import type { TickedLine } from '../../line-list/useTicks'
import { round } from '../../round'

export interface ImportLine extends TickedLine {
  inMoneyWithTax?: number | string
  busUnitInAmount?: number | string
  busUnitAmount?: number | string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string | null } | null
}

interface ImportCell {
  /** Label of the amount, such as "入库数量：". */
  label: string
  amount: 'busUnitInAmount' | 'busUnitAmount'
  /** Label of the second amount, such as "辅助数量：". */
  assistLabel: string
  /** Whether the user may see what the goods cost. */
  seesMoney(): boolean
}

/** The cell of a line that can be ticked for import into another bill. */
export const importCell = ({
  label,
  amount,
  assistLabel,
  seesMoney,
}: ImportCell): CellDefinition<ImportLine> => ({
  rows: [
    { label: '含税金额：￥', text: ({ inMoneyWithTax }) => round(inMoneyWithTax), shown: seesMoney },
    specRow(),
    {
      label,
      text: ({ [amount]: figure, unitDTO }) => `${figure ?? ''}${unitDTO?.name ?? ''}`,
    },
    {
      label: assistLabel,
      text: ({ additional }) => `${additional?.assistUnitAmount ?? ''}${additional?.assistUnit}`,
      shown: ({ additional }) =>
        Boolean(store.systemParams.sysOpenAssistUnitAmount && additional?.assistUnit),
    },
  ],
})

import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { specRow, type CellDefinition } from '../line-list/cell'
import type { TickedLine } from '../line-list/useTicks'

export interface ImportLine extends TickedLine {
  inMoneyWithTax?: number | string
  busUnitInAmount?: number | string
  busUnitAmount?: number | string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string | null } | null
}

/** The cell of lines that are ticked to be taken over into another bill, with one of their amounts. */
export const importCellWith = (
  label: string,
  amount: 'busUnitInAmount' | 'busUnitAmount',
  assistLabel = '辅助数量：',
): CellDefinition<ImportLine> => ({
  rows: [
    {
      label: '含税金额：￥',
      text: ({ inMoneyWithTax }) => inMoneyWithTax,
      shown: () => $qyAuth('distributionInBill.seewithtaxmoney'),
    },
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

/** The cell of received lines. */
export const importCell = importCellWith('入库数量：', 'busUnitInAmount')

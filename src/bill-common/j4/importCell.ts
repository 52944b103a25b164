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

interface ImportTerms {
  label: string
  amount: 'busUnitInAmount' | 'busUnitAmount'
  assistLabel?: string
  /** Who may see the money; everybody without it. */
  seesMoney?(): boolean
}

export const seesReceivedMoney = () => $qyAuth('distributionInBill.seewithtaxmoney')

/** The cell of lines that are ticked to be taken over into another bill, with one of their amounts. */
export const importCell = ({
  label,
  amount,
  assistLabel = '辅助数量：',
  seesMoney,
}: ImportTerms): CellDefinition<ImportLine> => ({
  rows: [
    {
      label: '含税金额：￥',
      text: ({ inMoneyWithTax }) => inMoneyWithTax,
      shown: seesMoney,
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

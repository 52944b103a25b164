import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { specRow, type CellDefinition } from '../line-list/cell'
import type { TickedLine } from '../line-list/useTicks'

export interface ImportLine extends TickedLine {
  inMoneyWithTax?: number | string
  busUnitInAmount?: number | string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string } | null
}

/** The cell of received lines that are ticked to be taken over into another bill. */
export const importCell: CellDefinition<ImportLine> = {
  rows: [
    {
      label: '含税金额：￥',
      text: ({ inMoneyWithTax }) => inMoneyWithTax,
      shown: () => $qyAuth('distributionInBill.seewithtaxmoney'),
    },
    specRow(),
    {
      label: '入库数量：',
      text: ({ busUnitInAmount, unitDTO }) => `${busUnitInAmount ?? ''}${unitDTO?.name ?? ''}`,
    },
    {
      label: '辅助数量：',
      text: ({ additional }) => `${additional?.assistUnitAmount ?? ''}${additional?.assistUnit}`,
      shown: ({ additional }) =>
        Boolean(store.systemParams.sysOpenAssistUnitAmount && additional?.assistUnit),
    },
  ],
}

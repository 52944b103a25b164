import { store } from '@/core/state/store'
import { usualAmount, specRow, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { chooseUnit } from '@/bill-common/line-list/linePopups'
import { assistAmountRow, refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import { useShortageMarks } from '@/bill-common/j4/receipts/shortage'
import { findUnits } from '@/bill-common/j4/lookups'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import { editStockInLine } from './lineEditor'
import { changeUnit, money } from './lineMoney'
import { can, isOrdered, type Bill, type Line } from './record'

const unit = ({ unitDTO }: Line) => unitDTO?.name

/** Lines and amounts are fixed where they come from the ordering system. */
export const lineLocks = (bill: Bill): LineLocks<Line> => ({
  amount: (line) =>
    isWeighed(line) ||
    !can('editAmount') ||
    isOrdered(bill.header, line) ||
    (!can('shopInDZCImportMdfAmount') &&
      [2, 3].includes(bill.header.weightState ?? 0) &&
      Number(line.busUnitInAmount) > 0),
  removal: (line) => isOrdered(bill.header, line) && '禾采通2.0生成的单据不允许删除品项!',
})

export interface LineCellOptions {
  /** True while goods are scanned: shows the count beside the amount. */
  scans?: boolean
  /** True if the line editor is read-only. */
  isReadOnly?: () => boolean
}

/** The cell of a line, in the bill and in its popups. */
export function lineCell(
  bill: Bill,
  { scans, isReadOnly = () => !bill.isEditable('editor') }: LineCellOptions = {},
): CellDefinition<Line> {
  const markShortage = useShortageMarks()

  function markTyped(line: Line, amount = line.busUnitInAmount): void {
    line.weightState = 0
    markShortage(line, amount)
  }

  const typeAmount = (field: 'busUnitInAmount' | 'scanAmount') => (line: Line) => {
    money.changeAmount(line, field)
    markTyped(line, line[field])
  }

  const isFixed = (line: Line) => isOrdered(bill.header, line)
  const locks = lineLocks(bill)

  const moneyRow = grossMoneyRow<Line>(money, 'inMoneyWithTax', {
    shown: () => can('seeWithTaxMoney'),
    locked: (line) => !can('editWithTaxMoney') || Number(line.busUnitInAmount) === 0 || isFixed(line),
  })

  const amountRow: AmountRow<Line> = {
    ...usualAmount,
    field: 'busUnitInAmount',
    locked: locks.amount,
    change: typeAmount('busUnitInAmount'),
    changeUnit: async (line) =>
      changeUnit(line, await chooseUnit(line, () => findUnits(line, bill.header.shopDTO?.id))),
    freeUnit: true,
    fixedUnit: (line) => !store.systemParams.sysStockInChangeUnit || isFixed(line),
  }

  const assistRow = assistAmountRow<Line>({
    locked: (line) => isWeighed(line) || !can('editAmount'),
    change(line) {
      if (isFixed(line)) return
      money.changeAssist(line)
      markTyped(line)
    },
  })

  const scanRows = [
    {
      label: '订单数量：',
      text: (line: Line) => `${line.outOrderAmount ?? ''} ${unit(line) ?? ''}`,
      shown: () => Boolean(bill.header.fatherId),
    },
    {
      label: '扫码数量：',
      field: 'scanAmount',
      unit,
      locked: locks.amount,
      alwaysOn: true,
      change: typeAmount('scanAmount'),
    } satisfies AmountRow<Line>,
  ]

  return {
    locks,
    rows: [moneyRow, ...(scans ? [specRow(), ...scanRows] : [amountRow]), assistRow],
    async leave(line, field) {
      if (field !== 'scanAmount') await refuseLackingAssist(line, 'busUnitInAmount')
    },
    edit: (line) => editStockInLine(line, bill.header, { disabled: isReadOnly(), scans }),
  }
}

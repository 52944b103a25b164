import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import { ownMealRows } from '@/bill-common/j4/lines/lineRows'
import { offPlan } from '@/bill-common/j4/figures/pricePlan'
import { arePricesFixed, orderedAmountRow, orderMoney } from '@/bill-common/j4/orders/supplierOrder'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { $qyNotify, Stopped } from '@/ui/messages'
import { can, houseOf, isOn, isOwn, may, type Bill, type Line } from './record'

const mayTypePrice = ({ header }: Bill) => !arePricesFixed(header) && may(header, 'editPrice')

function editorRows(bill: Bill): Row<Line>[] {
  const { header } = bill
  const figure = showIf((what: Parameters<typeof may>[1]) => may(header, what))

  const rate = figure<Line>('税率', 'rate', ({ tax }) => taxText(tax))
  if (!arePricesFixed(header) && may(header, 'editRate')) {
    rate.tap = async (line) => {
      refuseOffPlan(bill, line)
      orderMoney.changeRate(line, await chooseTax(line.tax))
    }
  }
  return [
    { ...show('申购数量', ({ purchaseAmount }) => purchaseAmount), shown: () => isOwn(header) },
    figure('非税单价', 'price', ({ price }) => price),
    figure('非税金额', 'net', ({ money }) => money),
    rate,
    figure('税额', 'tax', ({ taxMoney }) => taxMoney),
    {
      kind: 'number',
      label: '含税单价',
      field: 'taxPrice',
      shown: () => may(header, 'price'),
      disabled: () => !mayTypePrice(bill),
      change: (line) => orderMoney.edit(line, 'taxPrice'),
      leave: (line) => refuseOffPlan(bill, line),
    },
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    {
      kind: 'switch',
      label: '赠送',
      field: 'giftFlag',
      disabled: () => !can('editGive'),
      change: orderMoney.changeGift,
    },
    ...ownMealRows,
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ]
}

/** Refuses a price outside the price plan, but only if the user could correct it. */
function refuseOffPlan(bill: Bill, line: Line): void {
  const reason = mayTypePrice(bill) && offPlan(line)
  if (!reason) return
  void $qyNotify.fail(reason)
  throw new WrongAmount('taxPrice')
}

const lineLocks = (bill: Bill): LineLocks<Line> => ({
  amount: () => !may(bill.header, 'editAmount'),
})

const needOrderedAmounts = needAmounts<Line>('busUnitAmount', '数量不能为0!')

/** The cell of an ordered amount, without money. */
export const amountCell: CellDefinition<Line> = {
  rows: [{ ...usualAmount, field: 'busUnitAmount' }, assistAmountRow<Line>({})],
}

/** The cell of a line, in the bill and in its popups. */
export function lineCell(bill: Bill): CellDefinition<Line> {
  const locks = lineLocks(bill)
  return {
    locks,
    rows: [
      grossMoneyRow<Line>(orderMoney, 'moneyWithTax', {
        shown: () => may(bill.header, 'gross'),
        locked: () => arePricesFixed(bill.header) || !may(bill.header, 'editGross'),
      }),
      orderedAmountRow(bill, {
        locked: locks.amount,
        fixedUnit: () =>
          !isOwn(bill.header) || Boolean(bill.header.fatherId) || !isOn('sysstockordermodifyunit'),
      }),
      assistAmountRow<Line>({ locked: locks.amount, change: orderMoney.changeAssist }),
    ],
    async leave(line, field) {
      await needOrderedAmounts(line, field)
      const reason = offPlan(line)
      if (!reason) return
      void $qyNotify.fail(reason)
      throw new WrongAmount('moneyWithTax')
    },
    edit: unlessZero('busUnitAmount', (line) => {
      if (offPlan(line)) throw new Stopped()
      const disabled = !bill.isEditable('editor')
      return editLineCopy(line, editorRows(bill), {
        disabled,
        isBare: true,
        check: (copy) => disabled || refuseOffPlan(bill, copy),
      })
    }),
  }
}

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    disabled: isSearchClosed(bill),
  })

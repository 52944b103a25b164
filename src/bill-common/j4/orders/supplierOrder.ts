import { ask, reload, say, send, type ActionRow } from '../../actions'
import { inEdition } from '../../editions'
import type { Named } from '../../family'
import { usualAmount, type AmountRow } from '../../line-list/cell'
import { chooseUnit } from '../../line-list/linePopups'
import type { BillLine, House } from '../../lines'
import type { AnyBill } from '../../useBillEditor'
import type { J4Family } from '../j4Family'
import type { J4Header } from '../j4Header'
import { j4LineMoney } from '../figures/j4LineMoney'
import { stateTab } from '../j4List'
import { findUnits } from '../lookups'

// Shared by the orders to suppliers: lines, moneys, and sending by EDI.

export interface SupplierOrder {
  /** `couldChangePrice` "1": the supplier's prices are fixed. */
  supplierDTO?: Named & { couldChangePrice?: string | number }
  arriveDate?: number
  /** The order's state at the supplier; see `ediTab`. */
  ediInteractionFlag?: string | number
}

/** Ordered goods. An amount is text while the user is typing. */
export interface OrderedLine extends BillLine {
  houseDTO?: House | null
  busUnitAmount?: number | string
  price?: number
  taxPrice?: number | string
  /** Tax rate as a fraction. */
  tax?: number
  money?: number
  moneyWithTax?: number | string
  taxMoney?: number
  memo?: string
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

export const arePricesFixed = ({ supplierDTO }: SupplierOrder): boolean =>
  Number(supplierDTO?.couldChangePrice ?? 0) !== 0

export const houseOf = ({ houseDTO }: OrderedLine) => houseDTO

export const orderMoney = j4LineMoney<OrderedLine>(
  {
    amount: 'busUnitAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'money',
    moneyWithTax: 'moneyWithTax',
    taxMoney: 'taxMoney',
  },
  { freeKeepsPrice: true },
)

/** The cell row for the ordered amount, in one of the units that the bill's organisation orders in. */
export const orderedAmountRow = <Line extends OrderedLine>(
  bill: { header: J4Header },
  more: Pick<AmountRow<Line>, 'locked' | 'fixedUnit'>,
): AmountRow<Line> => ({
  ...usualAmount,
  field: 'busUnitAmount',
  holder: (line) => line,
  change: orderMoney.changeAmount,
  freeUnit: true,
  changeUnit: async (line) =>
    orderMoney.changeUnit(line, await chooseUnit(line, () => findUnits(line, bill.header.shopDTO?.id))),
  ...more,
})

export const arriveLabel = () => (inEdition('ED_CEDAR') ? '期望到货日期' : '到货日期')

export const ediTab = stateTab('EDI状态', 'billSendState', [
  { id: '0', name: '未发送' },
  { id: '1', name: '已发送' },
  { id: '2', name: '已同意' },
  { id: '3', name: '已发货' },
  { id: '9', name: '已退回' },
  { id: '14', name: '已确认' },
])

const isAtSupplier = ({ ediInteractionFlag }: SupplierOrder, ...states: string[]) =>
  states.includes(String(ediInteractionFlag))

/** The buttons that send an audited order to the supplier, and take it back. */
export function ediActions<Header extends J4Header & SupplierOrder, Line extends BillLine>({
  requests,
}: J4Family<Header, Line>) {
  type Action = ActionRow<AnyBill & { header: Header }>
  const sendOut = {
    text: '发送EDI',
    type: 'primary',
    right: 'sendBillToSupplierEdi',
    shown: (header) => header.billState === 1 && isAtSupplier(header, '0', '4', '9'),
    steps: [ask('确定要发送到EDI吗?'), send(requests.operation('sendBill')), reload, say('发送成功')],
  } satisfies Action
  const takeBack = {
    text: '撤销发单',
    type: 'primary',
    right: 'backBillFromSupplierEdi',
    shown: (header) => header.billState === 1 && isAtSupplier(header, '1', '2', '3'),
    steps: [
      ask('确定将订货单从供货商EDI上撤回吗?'),
      send(requests.operation('ediBackBill')),
      reload,
      say('撤回成功'),
    ],
  } satisfies Action
  return { sendOut, takeBack }
}

import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import type { AppendableLine } from '@/bill-common/cloud/appendedLines'
import type { CloudHeader } from '@/bill-common/cloud/cloudBill'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Named } from '@/bill-common/family'
import { figuresOf } from '@/bill-common/versions/figures'
import { pairOf, type House } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends CloudHeader {
  /** The store that returns the goods. */
  shopDTO?: Named
  sumTaxInMoney?: number
}

export interface Line extends AppendableLine {
  /** The centre's warehouse that takes the goods in. */
  inHouseDTO?: Named | null
  /** The store's warehouse that they come from. */
  outHouseDTO?: Named | null
  inAssistAmount?: number
  assistUnit?: string
  /** What the store has booked. */
  parentAmount?: number
  price?: number
  inMoney?: number
  sendPrice?: number
  sendMoney?: number
  /** In percent. */
  sendTax?: number
  sendPriceTax?: number
  sendMoneyWithTax?: number
  batchCode?: string
  memo?: string
  /** Set on lines that were made from the store's bill. */
  father?: unknown
}

export type Bill = BillEditor<Header, Line, 'unifyReturnBill4cld'>

/** The groups that goods of one receiving warehouse make fold together. */
const houseOf = ({ inHouseDTO, outHouseDTO }: Line): House => ({
  ...pairOf(inHouseDTO, outHouseDTO, '退货仓库：'),
  panel: inHouseDTO?.id,
})

/** Goods that stores give back, on their way into the centre's warehouses. The phone makes no such bills. */
export const unifyReturnBill4cld = defineCloudFamily<Header, Line, 'unifyReturnBill4cld'>({
  ...billFamilies.unifyReturnBill4cld,
  operations: 'unifyReturnBill4cld',
  ignoresWeighing: true,
  houseOf,
  // Nothing follows from the amount here: all of it belongs together.
  figures: figuresOf<Line>()({
    amounts: ['busUnitInAmount', 'inAssistAmount', 'inMoney', 'sendMoney', 'sendMoneyWithTax'],
  }),
  sentFields: () => ({ resetFlag: Number(store.systemParamsCld.unifyReturn_resetBusDate) === 0 }),
})

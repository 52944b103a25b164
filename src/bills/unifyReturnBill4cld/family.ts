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
  /** The centre's warehouse that receives the goods. */
  inHouseDTO?: Named | null
  /** The store's warehouse that the goods come from. */
  outHouseDTO?: Named | null
  inAssistAmount?: number
  assistUnit?: string
  /** The amount on the store's bill. */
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

/** Lines are grouped by both warehouses. Groups with the same receiving warehouse fold together. */
const houseOf = ({ inHouseDTO, outHouseDTO }: Line): House => ({
  ...pairOf(inHouseDTO, outHouseDTO, '退货仓库：'),
  panel: inHouseDTO?.id,
})

/** Goods that stores return to the centre's warehouses. These bills can't be created in the app. */
export const unifyReturnBill4cld = defineCloudFamily<Header, Line, 'unifyReturnBill4cld'>({
  ...billFamilies.unifyReturnBill4cld,
  operations: 'unifyReturnBill4cld',
  ignoresWeighing: true,
  houseOf,
  figures: figuresOf<Line>()({
    amounts: ['busUnitInAmount', 'inAssistAmount'],
    terms: ['inMoney', 'sendMoney', 'sendMoneyWithTax'],
  }),
  sentFields: () => ({ resetFlag: Number(store.systemParamsCld.unifyReturn_resetBusDate) === 0 }),
})

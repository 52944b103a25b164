import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, House } from '@/bill-common/lines'
import type { HeldBom } from '@/bill-common/recipes/boms'
import type { HeldDish } from '@/bill-common/recipes/dishes'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A transfer of goods between two warehouses of an organisation. */
export interface Header extends J4Header {
  /** `organType` 1 is a distribution centre. */
  shopDTO?: Named & { organType?: number | null }
  outHouseDTO?: House
  inHouseDTO?: House
  /** The direction from the user's side: "0" in, "1" out. */
  insideMoveType?: string
  /** `insideMoveType` as the record that the server expects. */
  houseManageDTO?: { name?: string }
  /** The products and dishes that the server has turned into lines. */
  billBom?: HeldBom[]
  billFood?: HeldDish[]
}

export interface Line extends BillLine, WeighedLine {
  busUnitInAmount?: number | string
  busUnitOutAmount?: number
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  batchCode?: string | null
  memo?: string
  assistUnitAmount?: number | string | null
  additional?: { assistUnit?: string; assistUnitAmount?: number | string } | null
}

export type Bill = BillEditor<Header, Line, 'insideMoveBill'>

export const { can, isOn } = rightsOf('insideMoveBill')

/** How a bill was made. */
export const autoTypes: Partial<Record<number, string>> = {
  0: '自动生成',
  1: '手动生成',
  8: '快速调拨',
  17: '快速订货',
}

/** True if the server made the transfer from a receipt: goods and units are fixed. */
export const isQuick = ({ autoType }: Header): boolean => autoType === 8

import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import type { BillLine, House } from '@/bill-common/lines'
import type { HeldBom } from '@/bill-common/recipes/boms'
import type { HeldDish } from '@/bill-common/recipes/dishes'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that go from one warehouse of an organisation to another one. */
export interface Header extends J4Header {
  /** `organType` 1 is a distribution centre. */
  shopDTO?: Named & { organType?: number | null }
  outHouseDTO?: House
  inHouseDTO?: House
  /** As the user sees it: "0" the goods come in, "1" they go out. */
  insideMoveType?: string
  /** The same as the record that the server takes. */
  houseManageDTO?: { name?: string }
  /** The products and dishes of which the server has made lines. */
  billBom?: HeldBom[]
  billFood?: HeldDish[]
}

export interface Line extends BillLine, WeighedLine {
  busUnitInAmount?: number | string
  busUnitOutAmount?: number
  price?: number
  taxPrice?: number
  /** The rate as a fraction. */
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

/** The ways in which a bill is made. */
export const autoTypes: Partial<Record<number, string>> = {
  0: '自动生成',
  1: '手动生成',
  8: '快速调拨',
  17: '快速订货',
}

/** Made at once from received goods: which ones, and in which units, is settled. */
export const isQuick = ({ autoType }: Header): boolean => autoType === 8

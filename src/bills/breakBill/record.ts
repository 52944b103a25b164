import type { House } from '@/bill-common/lines'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { IssueLossLine } from '@/bill-common/j4/issueLoss/issueLossLine'
import type { Named } from '@/bill-common/family'
import type { Photo } from '@/bill-common/photos/photos'
import type { HeldBom } from '@/bill-common/recipes/boms'
import type { HeldDish } from '@/bill-common/recipes/dishes'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends J4Header {
  /** The organisation that reports the loss; `organType` 1 is a distribution centre. */
  shopDTO?: Named & { organType?: number | null }
  /** "1": the loss is an estimate. */
  reckonBreak?: string
  /** The products and dishes that the server has turned into lines. */
  billBom?: HeldBom[]
  billFood?: HeldDish[]
}

export interface Line extends IssueLossLine {
  outHouseDTO?: House | null
  images?: Photo[] | null
  /** 3: the goods were scanned. */
  autoType?: number
  additional?: (NonNullable<IssueLossLine['additional']> & { refuseReasonDTO?: Named }) | null
}

export type Bill = BillEditor<Header, Line, 'breakBill'>

export const { can, isOn } = rightsOf('breakBill')

export const houseOf = ({ outHouseDTO }: Line) => outHouseDTO

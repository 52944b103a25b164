import { shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, House } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends J4Header {
  /** True: the bill offsets an earlier one. */
  offsetFlag?: boolean
}

export interface Line extends BillLine, WeighedLine {
  outHouseDTO?: House | null
  busUnitOutAmount?: number | string
  /** The scanned count, until it is saved. */
  scanAmount?: number | string
  price?: number
  outMoney?: number
  batchCode?: string | null
  memo?: string
  /** 3: the goods were scanned. */
  autoType?: number
  additional?: {
    assistUnit?: string
    assistUnitAmount?: number | string
    refuseReasonDTO?: Named
    /** 1: the amount was counted by scanner. */
    redScan?: number
  } | null
}

export type Bill = BillEditor<Header, Line, 'otherOutBill'>

export const { can } = rightsOf('otherOutBill')

export const houseOf = ({ outHouseDTO }: Line) => outHouseDTO

export const shopLabel = () => `出库${shopWord()}`

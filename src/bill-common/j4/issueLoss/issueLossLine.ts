import type { BillLine } from '../../lines'
import type { MealLine, WeighedLine } from '../lines/lineRows'

/** A line of a department issue or a loss report. */
export interface IssueLossLine extends BillLine, WeighedLine, MealLine {
  busUnitOutAmount?: number | string
  /** The scanner's count, until it is saved. */
  scanAmount?: number | string
  storeAmount?: number
  price?: number
  taxPrice?: number
  /** Tax rate as a fraction. */
  tax?: number
  outMoney?: number
  taxOutMoney?: number
  outMoneyWithTax?: number
  batchCode?: string
  memo?: string
  additional?:
    | (MealLine['additional'] & {
        assistUnit?: string
        assistUnitAmount?: number | string
        /** 1: the amount was taken over from the scanner. */
        redScan?: number
      })
    | null
}

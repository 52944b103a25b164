import { readNumber } from '@/core/pure/numbers'
import type { House } from '@/bill-common/lines'
import { latest, type Line } from './record'

/** A line of a requisition, with the names that its amount, warehouse and moneys have there. */
export interface RequisitionLine extends Line {
  billId?: string
  houseDTO?: House | null
  inHouseDTO?: House | null
  taxPrice?: number
  busUnitAmount?: number
  busUnitInAmount?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  outOrderAmount?: number
}

/** Makes a new line of a quotation. A price with tax that the requisition doesn't know follows from the other one. */
export function lineOfRequisition({
  id,
  inHouseDTO,
  busUnitInAmount,
  inMoney,
  inMoneyWithTax,
  taxInMoney,
  outOrderAmount: _ordered,
  ...rest
}: RequisitionLine): Line {
  const line = {
    ...rest,
    changeType: 'add' as const,
    preDetailId: id,
    billId: '',
    busUnitOutAmount: busUnitInAmount,
    outHouseDTO: inHouseDTO,
    outMoney: inMoney,
    outMoneyWithTax: inMoneyWithTax,
    taxOutMoney: taxInMoney,
    taxes: rest.taxes ?? 0,
    priceWithTax: rest.priceWithTax ?? rest.taxPrice,
  }
  if (!readNumber(line.priceWithTax)) latest.followNet(line)
  return line
}

import { readNumber } from '@/core/pure/numbers'
import type { House } from '@/bill-common/lines'
import { latest, type Line } from './record'

/** A line of a requisition, which has other field names for amount, warehouse and money. */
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

/** Makes a line of a quotation. If the requisition has no price with tax, it is calculated. */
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

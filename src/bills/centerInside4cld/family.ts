import { billFamilies } from '@/core/pure/billFamilies'
import type { CloudHeader } from '@/bill-common/cloud/cloudBill'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Named } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends CloudHeader {
  outStore?: Named
  inStore?: Named
  billTypeId?: string
  sumInMoney?: number
}

export interface Line extends BillLine {
  num?: number
  busUnitInAmount?: number | string
  inAssistAmount?: number
  assistUnit?: string
  assistUnitFlag?: boolean
  assistUnitRatio?: number
  price?: number
  taxPrice?: number
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  batchCode?: string
  memo?: string
  inHouseDTO?: Named
  outHouseDTO?: Named
}

export type Bill = BillEditor<Header, Line, 'centerInside4cld'>

export const BILL_TYPE = '0430_0400_0100'

/** Transfers between two warehouses of a distribution centre. */
export const centerInside4cld = defineCloudFamily<Header, Line, 'centerInside4cld'>({
  ...billFamilies.centerInside4cld,
  figures: cloudFigures('centerInside4cld'),
  operations: 'centerInside4cld',

  prepareLine(line) {
    line.busUnitInAmount ??= 1
    line.inAssistAmount ??= 1
    // The server leaves out the unit's name, but the id is the name here.
    if (line.unitDTO) line.unitDTO.name ??= line.unitDTO.id
  },

  // Stored lines keep their numbers; lines of a new bill are numbered in order.
  completeLines: (lines, { id }) =>
    lines.forEach((line, index) => (line.num = (id && line.num) || index + 1)),
  sentFields: () => ({ billTypeId: BILL_TYPE }),
})

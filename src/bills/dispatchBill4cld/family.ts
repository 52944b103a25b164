import { billFamilies } from '@/core/pure/billFamilies'
import type { CloudHeader } from '@/bill-common/cloud/cloudBill'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Named } from '@/bill-common/family'
import type { TickedLine } from '@/bill-common/line-list/useTicks'
import { refuse } from '@/bill-common/refuse'

export interface Header extends CloudHeader {
  manualCode?: string
  arriveDate?: number
  /** "0": can be dispatched; "1": locked. */
  lockState?: string
}

export interface Line extends TickedLine {
  inHouseDTO?: Named | null
  /** What was ordered. */
  inBusPlanAmount?: number
  /** What is sent. */
  busUnitInAmount?: number | string
}

/** Bills whose goods still wait to be supplied. They are the receipts of a centre, seen from the other side. */
export const dispatchBill4cld = defineCloudFamily<Header, Line, 'dispatchBill4cld'>({
  ...billFamilies.dispatchBill4cld,
  operations: 'stockInBill4cld',
  ignoresWeighing: true,
  isOpenToUser: () => true,
  houseOf: ({ inHouseDTO }) => inHouseDTO,
  prepareLine(line) {
    line.busUnitInAmount ??= 1
  },
})

/**
 * Everything that users can have done with these bills ends here: the server has no operation for any of it
 * yet. Those that it gets belong in this place. The audit of receipts is none of them.
 */
export const order = (action: string): never => refuse(`暂不支持${action}`, 'fail')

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
  /** The ordered amount. */
  inBusPlanAmount?: number
  /** The amount to send. */
  busUnitInAmount?: number | string
}

/** Bills whose goods still need a supplier. On the server these are the receipts of a distribution centre. */
export const dispatchBill4cld = defineCloudFamily<Header, Line, 'dispatchBill4cld'>({
  ...billFamilies.dispatchBill4cld,
  operations: 'stockInBill4cld',
  ignoresWeighing: true,
  houseOf: ({ inHouseDTO }) => inHouseDTO,
  prepareLine(line) {
    line.busUnitInAmount ??= 1
  },
})

/**
 * Refuses an action for which the server has no operation yet. The audit of receipts is no substitute, although these
 * bills are receipts on the server.
 */
export const refuseUnsupported = (action: string): never => refuse(`暂不支持${action}`, 'fail')

import { billFamilies } from '@/core/pure/billFamilies'
import { $qyStateMiddleware } from '@/core/pure/states'
import type { StateKey } from '@/core/pure/stateTables'
import type { Request } from '@/bill-common/actions'
import type { CloudHeader } from '@/bill-common/cloud/cloudBill'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Named } from '@/bill-common/family'
import type { TickedLine } from '@/bill-common/line-list/useTicks'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { callApi } from '@/server'
import { countFigures, dropLoneMarks } from './counting'

export interface CountedHouse extends Named {
  /** "1": the warehouse has its own list of goods, so changing the warehouse clears the lines. */
  refItemFlag?: string
}

export interface Header extends CloudHeader {
  houseDTO?: CountedHouse
  checkTypeDTO?: Named
  /** The way in which the audit treats uncounted goods. */
  unCheckItemDoType?: number
  /** True if the user may choose `unCheckItemDoType` on a new bill. */
  unCheckItemDoTypeEnable?: boolean
  /** Whether goods are counted by batch or with their batches merged. */
  groupFlag?: number
  costType?: number | null
  sortingState?: string
  /** The ids of the bills that the audit has made of the differences. */
  checkInBill?: string
  checkOutBill?: string
}

/** The counted amounts of a line: in one or two units, and in the assist unit. */
export type CountField = 'busFactAmount1' | 'busFactAmount2' | 'assistFactAmount'

export interface Line extends TickedLine {
  /** Lines that were added together share a number. */
  num?: number | string
  /** 1: counted by scanner. */
  scanFlag?: number
  itemPack?: { name?: string } | null
  busUnit1?: string
  busUnitRatio?: number
  busBillAmount1?: number
  busFactAmount1?: number | string
  busDiffAmount?: number
  busUnit2?: string
  busUnitRatio2?: number
  busBillAmount2?: number
  busFactAmount2?: number | string
  busDiffAmount2?: number
  assistUnit?: string
  assistUnitRatio?: number
  assistBillAmount?: number
  assistFactAmount?: number | string
  assistDiffAmount?: number
  netWeight?: number
  grossWeight?: number
  skinWeight?: number
  weightUnit?: string
  weightPic?: string
  billMoney?: number
  billTaxMoney?: number
  factMoney?: number
  factTaxMoney?: number
  diffMoney?: number
  diffTaxMoney?: number
  storeHouseName?: string
  batchCode?: string
  memo?: string
}

export type Bill = BillEditor<Header, Line, 'centerCheckBill4cld'>

/** `billStateFlag` covers all states, including those of the second check. */
export const isAt =
  (...keys: StateKey<'stateAndRecheckSingleCld'>[]) =>
  ({ billStateFlag }: CloudHeader): boolean =>
    $qyStateMiddleware.stateIs('stateAndRecheckSingleCld')(keys)(billStateFlag)

/** Stocktakes of a distribution centre's warehouse. */
export const centerCheckBill4cld = defineCloudFamily<Header, Line, 'centerCheckBill4cld'>({
  ...billFamilies.centerCheckBill4cld,
  operations: 'centerCheckBill4cld',
  billRights: 'none',
  ignoresWeighing: true,
  figures: countFigures,
  completeLines: dropLoneMarks,
  requests: {
    // Creating and saving use the same request: the id in the content makes it a save.
    save: (id, data) => callApi('centerCheckBill4cld.saveOrder', { data: { ...data, id } }),
  },
})

/** Saves in the background while the user goes on counting. */
export const saveBehind: Request = (id, data) =>
  callApi('centerCheckBill4cld.saveOrderSilence', { data: { ...data, id }, autoErrorMsg: false })

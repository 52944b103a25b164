import { billFamilies } from '@/core/pure/billFamilies'
import { $qyStateMiddleware } from '@/core/pure/states'
import type { StateKey } from '@/core/pure/stateTables'
import type { Request } from '@/bill-common/actions'
import { isUnsent, type CloudHeader } from '@/bill-common/cloud/cloudBill'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Named } from '@/bill-common/family'
import type { TickedLine } from '@/bill-common/line-list/useTicks'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { callApi } from '@/server'
import { countFigures, dropLoneMarks } from './counting'

export interface CountedHouse extends Named {
  /** "1": goods belong to the warehouse, so that another one makes the lines worthless. */
  refItemFlag?: string
}

export interface Header extends CloudHeader {
  houseDTO?: CountedHouse
  checkTypeDTO?: Named
  /** What becomes of goods that were not counted. */
  unCheckItemDoType?: number
  /** Whether that may be chosen while the bill is new. */
  unCheckItemDoTypeEnable?: boolean
  /** By batch, or with the batches merged. */
  groupFlag?: number
  costType?: number | null
  sortingState?: string
  /** The bills that the audit has made of the differences. */
  checkInBill?: string
  checkOutBill?: string
}

/** The amounts that are counted in a line: in one or two units, and in the goods' assist unit. */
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

/** One field holds all states, those of the second check included. */
export const isAt =
  (...keys: StateKey<'stateAndRecheckSingleCld'>[]) =>
  ({ billStateFlag }: CloudHeader): boolean =>
    $qyStateMiddleware.stateIs('stateAndRecheckSingleCld')(keys)(billStateFlag)

/** The stock of a centre's warehouse, counted against what the books say. */
export const centerCheckBill4cld = defineCloudFamily<Header, Line, 'centerCheckBill4cld'>({
  ...billFamilies.centerCheckBill4cld,
  operations: 'centerCheckBill4cld',
  billRights: 'none',
  ignoresWeighing: true,
  isOpenToUser: (header): boolean => !header.id || (isUnsent(header) && centerCheckBill4cld.can('save')),
  figures: countFigures,
  completeLines: dropLoneMarks,
  requests: {
    // A save is the request that also makes bills: only the id in the content tells them apart.
    save: (id, data) => callApi('centerCheckBill4cld.saveOrder', { data: { ...data, id } }),
  },
})

/** The same while the user counts on. */
export const saveBehind: Request = (id, data) =>
  callApi('centerCheckBill4cld.saveOrderSilence', { data: { ...data, id }, autoErrorMsg: false })

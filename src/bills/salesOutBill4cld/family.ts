import { billFamilies } from '@/core/pure/billFamilies'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { OutBoundHeader } from '@/bill-common/cloud/outBoundHeader'
import { firstOutHouse, type OutBoundLine } from '@/bill-common/cloud/outBoundLine'
import type { Named } from '@/bill-common/family'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** The recipient of the goods. `consigneeNlame` is misspelt on the server. */
export interface Consignee {
  consigneeNlame?: string
  consigneePhone?: string
  consigneeAddress?: string
}

export interface Header extends OutBoundHeader {
  /** null on some stored bills. */
  linkDTO?: Consignee | null
  /** The person who picks the goods from the shelves. `pickerDTO` exists only on a new bill. */
  pickerId?: string
  pickerName?: string
  pickerDTO?: Named
  submitEmp?: string
  submitDate?: number
  reCheckEmp?: string
  reCheckDate?: number
  /** Only in the list: where the bill comes from, and the customer's organisation that receives the goods. */
  sourceName?: string
  subCustomerDTO?: Named | null
}

export interface Line extends OutBoundLine {
  includeTaxUnitPrice?: number
  includeTaxMoney?: number
}

export type Bill = BillEditor<Header, Line, 'salesOutBill4cld'>

export const INTERVAL = 'saleOut_arrivalIntervalTime'

/** Goods that a distribution centre sells to a customer. */
export const salesOutBill4cld = defineCloudFamily<Header, Line, 'salesOutBill4cld'>({
  ...billFamilies.salesOutBill4cld,
  figures: cloudFigures('salesOutBill4cld'),
  operations: 'salesOutBill4cld',
  replacesNewRights: true,
  houseOf: ({ outHouseDTO }) => outHouseDTO,
  sentFields: firstOutHouse,
})

import type { Named } from '@/bill-common/family'
import type { IssueLossLine } from '@/bill-common/j4/issueLoss/issueLossLine'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { House } from '@/bill-common/lines'
import type { HeldBom } from '@/bill-common/recipes/boms'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that an organisation issues from its warehouses to one of its departments. */
export interface Header extends J4Header {
  departmentDTO?: Named
  /** The person responsible. */
  employeeDTO?: Named
  subjectDTO?: Named
  /** The products that the server has turned into lines. */
  billBom?: HeldBom[]
}

export interface Line extends IssueLossLine {
  outHouseDTO?: House | null
  freightMoney?: number
  assistUnitAmount?: number | string | null
}

export type Bill = BillEditor<Header, Line, 'departmentReceiveBill'>

export const { can, isOn } = rightsOf('departmentReceiveBill')

export const houseOf = ({ outHouseDTO }: Line) => outHouseDTO

/** True if the server made the issue from a receipt: its goods and department are fixed. */
export const isQuick = ({ autoType }: Header): boolean => autoType === 5
export const isByHand = ({ autoType = 1 }: Header): boolean => autoType === 1

import type { Named } from '@/bill-common/family'
import type { IssueLossLine } from '@/bill-common/j4/issueLossLine'
import { closedTo, isAtStage, isSubmitted, type J4Header } from '@/bill-common/j4/j4Header'
import type { House } from '@/bill-common/lines'
import type { HeldBom } from '@/bill-common/recipes/boms'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that an organisation issues out of its warehouses to one of its departments. */
export interface Header extends J4Header {
  departmentDTO?: Named
  /** The business person. */
  employeeDTO?: Named
  subjectDTO?: Named
  /** The products of which the server has made lines. */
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

/** Made by the server from received goods: what is issued, and to whom, is settled. */
export const isQuick = ({ autoType }: Header): boolean => autoType === 5
export const isByHand = ({ autoType = 1 }: Header): boolean => autoType === 1

const isClosed = closedTo(can)

/** Closes the line search; whoever fills in a new bill may search without a right to save stored ones. */
export const isSearchLocked = (header: Header): boolean =>
  header.id ? isClosed(header) || !isAtStage(header, '-1', '0') : !can('save')

/** A refused bill is open again, except for its line editor. */
export const locks = {
  header: (header: Header): boolean => isClosed(header) || !can('editMainBill') || isSubmitted(header),
  lines: (header: Header): boolean => isClosed(header) || !can('editAmount') || isSubmitted(header),
  editor: (header: Header): boolean => isSearchLocked(header) || !can('editAmount'),
}

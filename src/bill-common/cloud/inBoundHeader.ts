import { callApi } from '@/server'
import { clearAfter, type Refusal } from '../actions'
import type { Named } from '../family'
import { dateRow, lookupRow, type Row } from '@/ui/rows/rows'
import type { AnyBill } from '../useBillEditor'
import { arrivalAfter, type ArrivalInterval, type CloudHeader } from './cloudBill'
import { findCentres, findSuppliers, type Supplier } from './cloudLookups'

/** The header of a centre's bill for goods to come. */
export interface InBoundHeader extends CloudHeader {
  supplierDTO?: Supplier
  /** When the goods are due to arrive. */
  arriveDate?: number
}

type InBoundBill = AnyBill & { header: InBoundHeader }

interface CentreRow {
  disabled?: () => boolean
  /** Runs before the lines are deleted, and can prevent it by failing. */
  check?: () => unknown
}

/** The row for the bill's centre. Another centre has other warehouses, so changing it deletes the lines. */
export function centreOfBill(bill: InBoundBill, { disabled, check }: CentreRow = {}) {
  const clearLines = clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库和单据明细，是否继续?')
  return lookupRow<InBoundHeader>({
    label: '配送中心',
    field: 'rdcDTO',
    title: '请选择配送中心',
    find: findCentres({ selAll: 'on' }),
    disabled,
    async before() {
      await check?.()
      await clearLines()
    },
  })
}

/** The row for the bill's supplier. Another supplier has other goods, so changing it deletes the lines. */
export const supplierOfBill = (bill: InBoundBill, disabled: () => boolean) =>
  lookupRow<InBoundHeader>({
    label: '供货商',
    field: 'supplierDTO',
    title: '请选择供货商',
    find: findSuppliers({ selAll: 'on' }),
    disabled,
    before: clearAfter(bill, 'supplierDTO', '修改供货商将清空发货仓库和单据明细，是否继续?'),
  })

type UserOperations = 'stockInBill4cld' | 'stockOrderBill4cld' | 'stockApplyBill4cld'

/** The row for the person in charge, chosen from the bill's centre. `operations`: the kind of bill. */
export const businessManRow = (operations: UserOperations) =>
  lookupRow<InBoundHeader>({
    label: '业务人',
    field: 'busUser',
    title: '请选择业务人',
    find: (searchText, { rdcDTO }) =>
      callApi<Named[]>(`${operations}.getAccountListData`, { data: { searchText, rdcId: rdcDTO?.id ?? '' } }),
  })

export const datesWithArrival = (
  interval: ArrivalInterval,
  isFixed?: () => boolean,
): Row<InBoundHeader>[] => [
  dateRow<InBoundHeader>({
    label: '业务日期',
    field: 'businessDate',
    after: (header) => (header.arriveDate = arrivalAfter(header.businessDate ?? 0, interval)),
  }),
  dateRow<InBoundHeader>({ label: '到货日期', field: 'arriveDate', disabled: isFixed }),
]

/** Returns what the header of a purchase needs before lines can be added. */
export const purchaseReasons = ({ id }: InBoundHeader): Refusal<InBoundHeader>[] => [
  {
    applies: ({ businessDate }) => !businessDate,
    message: '请先选择业务日期!',
    toast: id ? 'fail' : 'top',
  },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ supplierDTO }) => !supplierDTO?.id, message: '请先选择供货商!' },
]

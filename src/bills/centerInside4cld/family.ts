import { billFamilies } from '@/core/pure/billFamilies'
import { $qyAuth } from '@/core/state/auth'
import { isAt, isBeingWeighed, type CloudHeader, type Named } from '@/bill-common/cloudBill'
import { defineFamily, type SentBill } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { $qyApi } from '@/server'

export interface TransferHeader extends CloudHeader {
  outStore?: Named
  inStore?: Named
  billTypeId?: string
  sumInMoney?: number
  detailCount?: number
  billState?: number
  updateIndicator?: string
}

export interface TransferLine extends BillLine {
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

export type TransferBill = BillEditor<TransferHeader, TransferLine>

export const BILL_TYPE = '0430_0400_0100'

/** Lines can still be looked at closely, and memos written, while the goods are being weighed. */
export const isOpenToUser = (header: TransferHeader): boolean =>
  !header.id || (!isAt('unCheck', 'checked')(header) && $qyAuth('centerInside4cld.save'))

/** A transfer of goods between two warehouses of a distribution centre. */
export const transfer = defineFamily<TransferHeader, TransferLine>({
  ...billFamilies.centerInside4cld,
  rights: 'centerInside4cld',

  read: (id) =>
    $qyApi<{ storeBills: SentBill<TransferHeader, TransferLine>[] }>(
      'centerInside4cld.getOrderDetails',
      id,
    ).then(({ storeBills }) => storeBills[0]),

  isEditable: (header) => isOpenToUser(header) && !isBeingWeighed(header),

  prepareLine(line) {
    line.busUnitInAmount ??= 1
    line.inAssistAmount ??= 1
  },

  complete(_header, lines) {
    lines.forEach((line, index) => (line.num ||= index + 1))
    return { billTypeId: BILL_TYPE }
  },
})

import { store } from '@/core/state/store'
import { tickLines } from '@/bill-common/bill-import/tickLines'
import { houseOf } from '@/bill-common/j4/receipts/receipt'
import type { ReturnedLine } from '@/bill-common/j4/returns/importReceipt'
import { openReturn } from '@/bills/sendReturnOrder/prepared'
import { receivedCell } from '@/bills/sendReturnOrder/content'
import { $qyHttp, shopUrl } from '@/server'
import { showConfirm } from '@/ui/messages'
import type { Bill } from './record'

/** Lets the user choose received goods to send back, and opens a new return with them. */
export async function returnLines({ id, header, lines }: Bill): Promise<void> {
  const prepared = await tickLines(lines, {
    cell: receivedCell,
    houseOf,
    async take(ticked) {
      await showConfirm({ message: '确定要生成退货单吗?' })
      const { billAndDetails = [] } = await $qyHttp.requestPost<{ billAndDetails?: ReturnedLine[] }>({
        url: shopUrl(`/directindetails/bill/${encodeURIComponent(id)}/users/${store.loginer.loginerId}`),
        data: ticked.map((line) => line.id),
        reads: true,
      })
      return billAndDetails
    },
  })
  await openReturn(header, prepared)
}

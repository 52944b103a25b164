import { $qyHttp, shopUrl } from '@/server'
import type { DistributionLine } from './record'

/** Lines that one group of the staff accepts. */
export interface AcceptanceGroup {
  id: string
  groupId: string
  groupName: string
  groupDetails: DistributionLine[]
}

export const findGroups = (billId = '-1'): Promise<AcceptanceGroup[] | undefined> =>
  $qyHttp
    .requestGet<{ billDetailGroup?: AcceptanceGroup[] }>({
      url: shopUrl(`/distributioninbills/${encodeURIComponent(billId)}/groups`),
    })
    .then(({ billDetailGroup }) => billDetailGroup)

/** Accepts a line with an amount, or changes the amount of one that was accepted before. */
export function acceptLine(
  { id, billId = '', inMoney, taxInMoney, inMoneyWithTax, checkFlag }: DistributionLine,
  { checkAmount, groupId }: { checkAmount: unknown; groupId: string },
): Promise<unknown> {
  const data = [{ id, checkAmount, inMoney, taxInMoney, inMoneyWithTax, bill: { id: billId } }]
  return checkFlag === '1'
    ? $qyHttp.requestPut({
        url: shopUrl('/distributionindetails'),
        query: { m: 'updateCheckAmount' },
        data,
      })
    : $qyHttp.requestPut({
        url: shopUrl(`/distributioninbills/${encodeURIComponent(billId)}`),
        query: { m: 'accept', groupId },
        data,
      })
}

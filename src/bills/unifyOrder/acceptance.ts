import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import { $qyHttp, shopUrl, type RequestFlags } from '@/server'
import type { Line } from './record'

/** The lines that one group of the staff has to accept. */
export interface AcceptanceGroup {
  id: string
  groupId: string
  groupName: string
  groupDetails: Line[]
}

export const findGroups = (billId = '-1', flags?: RequestFlags): Promise<AcceptanceGroup[] | undefined> =>
  $qyHttp
    .requestGet<{ billDetailGroup?: AcceptanceGroup[] }>({
      url: shopUrl(`/distributioninbills/${encodeURIComponent(billId)}/groups`),
      ...flags,
    })
    .then(({ billDetailGroup }) => billDetailGroup)

/** Returns a line with an amount to accept and the money for it. */
export function withAmount(line: Line, checkAmount: Line['checkAmount']): Line {
  const price = line.giftFlag ? 0 : readNumber(line.price)
  const inMoney = round(price * round(checkAmount))
  const taxInMoney = round(inMoney * readNumber(line.tax))
  return { ...line, checkAmount, inMoney, taxInMoney, inMoneyWithTax: round(inMoney + taxInMoney) }
}

/** Like `withAmount`, for an amount that wasn't typed. If it is the received amount, the server's money stays. */
export const withKnown = (line: Line, amount: Line['checkAmount']): Line =>
  readNumber(line.busUnitInAmount) === readNumber(amount)
    ? { ...line, checkAmount: amount }
    : withAmount(line, amount)

/** Accepts a line, or changes the amount of an accepted one. */
export function acceptLine(
  { id, billId = '', checkAmount, inMoney, taxInMoney, inMoneyWithTax, checkFlag }: Line,
  groupId: string,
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

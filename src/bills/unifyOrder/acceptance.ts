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

/** Returns the money for the amount that is accepted. If that is the received amount, the server's money stays. */
function moneyOf(line: Line) {
  const { inMoney, taxInMoney, inMoneyWithTax } = line
  if (readNumber(line.checkAmount) === readNumber(line.busUnitInAmount)) {
    return { inMoney, taxInMoney, inMoneyWithTax }
  }
  const net = line.giftFlag ? 0 : round(readNumber(line.price) * round(line.checkAmount))
  const taxes = round(net * readNumber(line.tax))
  return { inMoney: net, taxInMoney: taxes, inMoneyWithTax: round(net + taxes) }
}

/** Accepts the amount `checkAmount` of a line, or changes it on an accepted one. */
export function acceptLine(line: Line, groupId: string): Promise<unknown> {
  const { id, billId = '', checkAmount, checkFlag } = line
  const data = [{ id, checkAmount, ...moneyOf(line), bill: { id: billId } }]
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

import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import { $qyHttp, shopUrl, type RequestFlags } from '@/server'
import { isAccepted, type Line } from './record'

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

/**
 * Returns the money for an amount that is accepted. The server's money stays if it is for that amount: on an accepted
 * line, it can be for the received or the accepted one.
 */
function moneyFor(amount: Line['checkAmount'], line: Line) {
  const { inMoney, taxInMoney, inMoneyWithTax, busUnitInAmount, checkAmount } = line
  const paid = isAccepted(line) ? [busUnitInAmount, checkAmount] : [busUnitInAmount]
  if (paid.every((one) => readNumber(one) === readNumber(amount)))
    return { inMoney, taxInMoney, inMoneyWithTax }
  const net = line.giftFlag ? 0 : round(readNumber(line.price) * round(amount))
  const taxes = round(net * readNumber(line.tax))
  return { inMoney: net, taxInMoney: taxes, inMoneyWithTax: round(net + taxes) }
}

/** Accepts an amount of a line, or changes that of an accepted one. */
export function acceptLine(line: Line, checkAmount: Line['checkAmount'], groupId: string): Promise<unknown> {
  const { id, billId = '', checkFlag } = line
  const data = [{ id, checkAmount, ...moneyFor(checkAmount, line), bill: { id: billId } }]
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

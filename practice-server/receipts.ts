import type { BillResource, Operation, Step } from './bill'
import { isOn } from './billFilters'

// Operations that all kinds of deliveries to a store share.

/** Issues lines to a department. */
export const issue: Step = {
  from: { billState: 1 },
  change({ bill, fields: { detailIds } }) {
    const isIssued = ({ id }: { id: string }) => (detailIds as string[]).includes(id)
    for (const line of bill.details) line.receiveState = isIssued(line) ? 2 : (line.receiveState ?? 0)
    bill.receiveState = bill.details.every(({ receiveState }) => receiveState === 2) ? 2 : 1
  },
  message: '领用成功',
}

/** Accept or reject the prices that the supplier has sent. */
export const ediPrices: Record<string, Step> = {
  ediAgree: { edits: true, from: { ediSendState: 3, ediPriceFlag: '0' }, set: { ediPriceFlag: '1' } },
  ediReturn: { edits: true, from: { ediSendState: 3, ediPriceFlag: '1' }, set: { ediPriceFlag: '0' } },
}

/** Returns the numbers of the bills that contain goods without a price. */
export const freeBills: Operation = ({ bills }) =>
  bills
    .filter(({ details }) => details.some(({ inMoneyWithTax }) => Number(inMoneyWithTax) === 0))
    .map(({ sysbillCode }) => sysbillCode)

export const differenceFilter: BillResource['filters'] = {
  differenceFlag: isOn('difference'),
}

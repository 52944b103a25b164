import type { BillResource, Operation, Step } from './bill'
import { isOn } from './billFilters'

// What the server does with the bills of all kinds of deliveries to a store.

/** Makes an issue to a department of some lines. */
export const issue: Step = { from: { billState: 1 }, set: { receiveState: 2 }, message: '领用成功' }

/** Whether the price that the supplier has reported holds. */
export const ediPrices: Record<string, Step> = {
  ediAgree: { edits: true, from: { ediSendState: 3, ediPriceFlag: '0' }, set: { ediPriceFlag: '1' } },
  ediReturn: { edits: true, from: { ediSendState: 3, ediPriceFlag: '1' }, set: { ediPriceFlag: '0' } },
}

/** The numbers of those bills that hold goods without a price. */
export const freeBills: Operation = ({ bills }) =>
  bills
    .filter(({ details }) => details.some(({ inMoneyWithTax }) => Number(inMoneyWithTax) === 0))
    .map(({ sysbillCode }) => sysbillCode)

export const differenceFilter: BillResource['filters'] = {
  differenceFlag: isOn('difference'),
}

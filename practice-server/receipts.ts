import type { BillResource, Operation, Step } from './bill'
import { isOn } from './billFilters'

// What the server does with the bills of all kinds of deliveries to a store.

/** Makes an issue to a department of some lines. */
export const issue: Step = { set: { receiveState: 2 }, message: '领用成功' }

/** The numbers of those bills that hold goods without a price. */
export const freeBills: Operation = ({ bills }) =>
  bills
    .filter(({ details }) => details.some(({ inMoneyWithTax }) => Number(inMoneyWithTax) === 0))
    .map(({ sysbillCode }) => sysbillCode)

export const differenceFilter: BillResource['filters'] = {
  differenceFlag: isOn('difference'),
}

import { cloudLineCalculator, stockTakingCalculator, type CloudLineBill } from '../pure/cloudLines'
import { store } from './store'

const decimals = () => ({ money: store.sysMoneyPointSize, amount: store.sysPointSize })

export type CloudLineCalculator = ReturnType<typeof cloudLineCalculator>
export type StockTakingCalculator = ReturnType<typeof stockTakingCalculator>

/** Returns the line calculator of a cloud bill family. It has no state, so one serves all lines. */
export function $qyCalculation(bill: 'centerCheckBill4cld'): StockTakingCalculator
export function $qyCalculation(bill: CloudLineBill): CloudLineCalculator
export function $qyCalculation(bill: CloudLineBill): CloudLineCalculator | StockTakingCalculator {
  return bill === 'centerCheckBill4cld'
    ? stockTakingCalculator(decimals)
    : cloudLineCalculator(bill, decimals)
}

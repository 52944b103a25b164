import { store } from '@/core/state/store'
import { chooseDateReset, chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { readBillParams } from '@/bill-common/cloud/billParams'

/** Reads the parameters of the bill type. */
export const readParams = (): Promise<void> =>
  readBillParams('distributionOutBill4cld', 'disOut', ['unScanItemFlag', 'scanItemAddMethod'])

/**
 * Asks how an audit resets the business date; undefined for an audit without a reset. Unknown settings mean no reset.
 */
export async function chooseReset(): Promise<number | undefined> {
  const rule = Number(store.systemParamsCld.disOut_setDate4Check)
  return chooseDateReset(rule === 1 || rule === 2 ? rule : 0)
}

/** The server's rule for what an audit does with lines that were never scanned; "0" asks the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.disOut_unScanItemFlag ?? '0')

export const settleUnscanned = (): Promise<string> => chooseUnscanned(unscannedRule())

import { store } from '@/core/state/store'
import { chooseDateReset, chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { readBillParams } from '@/bill-common/cloud/billParams'

/** Reads the parameters of the bill type. */
export const readParams = (): Promise<void> =>
  readBillParams('distributionOutBill4cld', 'disOut', ['unScanItemFlag', 'scanItemAddMethod'])

/** Whether an audit sets the business date anew. None for the plain audit, which a rule that nobody knows is too. */
export async function chooseReset(): Promise<number | undefined> {
  const rule = Number(store.systemParamsCld.disOut_setDate4Check)
  return chooseDateReset(rule === 1 || rule === 2 ? rule : 0)
}

/** What an audit does with lines that nobody has scanned; "0" leaves it to the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.disOut_unScanItemFlag ?? '0')

export const settleUnscanned = (): Promise<string> => chooseUnscanned(unscannedRule())

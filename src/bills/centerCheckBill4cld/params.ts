import { store } from '@/core/state/store'
import { readBillParams } from '@/bill-common/cloud/billParams'

const ofNewBills = [
  'defaultCurrentTime',
  'defaultCurrentDay',
  'unCheckDoWay',
  'showAllCheckType',
  'enableItemPack',
]
const ofCounting = ['isAmountToAssint', 'unScanItemFlag', 'scanItemAddMethod']

const read = (names: readonly string[]): Promise<void> =>
  readBillParams('centerCheckBill4cld', 'centerCheck', names, { isAmountToAssint: 'autoComputeAssistAmount' })

/** Reads the parameters of the bill type: those for new bills, or all of them. */
export const readNewBillParams = () => read(ofNewBills)
export const readParams = () => read([...ofNewBills, ...ofCounting])

const isSet = (name: string, value: string) => String(store.systemParamsCld[`centerCheck_${name}`]) === value

export const showsPacking = (): boolean => isSet('enableItemPack', '1')
/** True if the assist amount is calculated from the count, where goods have one other unit. */
export const derivesAssist = (): boolean => isSet('isAmountToAssint', '1')
/** True if scanned amounts replace earlier counts instead of adding to them. */
export const scansReplace = (): boolean => isSet('scanItemAddMethod', '2')

/** The server's rule for what an audit does with lines that were never scanned; "0" asks the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.centerCheck_unScanItemFlag ?? '0')

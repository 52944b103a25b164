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

/** Reads the parameters of the bill type: what a new bill begins with, or all of them. */
export const readNewBillParams = () => read(ofNewBills)
export const readParams = () => read([...ofNewBills, ...ofCounting])

const isSet = (name: string, value: string) => String(store.systemParamsCld[`centerCheck_${name}`]) === value

export const showsPacking = (): boolean => isSet('enableItemPack', '1')
/** The count in the assist unit follows that in the only other unit. */
export const derivesAssist = (): boolean => isSet('isAmountToAssint', '1')
/** Scanned goods replace what was counted of them before; otherwise they add to it. */
export const scansReplace = (): boolean => isSet('scanItemAddMethod', '2')

/** What an audit does with lines that nobody has scanned; "0" leaves it to the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.centerCheck_unScanItemFlag ?? '0')

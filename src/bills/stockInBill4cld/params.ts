import { store } from '@/core/state/store'
import { readBillParams } from '@/bill-common/cloud/billParams'

/** What an audit does with lines that were never scanned; "0" asks the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.stockIn_unScanItemFlag ?? '0')

/** Reads the parameters of the bill type. */
export const readParams = (): Promise<void> =>
  readBillParams('stockInBill4cld', 'stockIn', [
    'unScanItemFlag',
    'sameGoodsFlag',
    'assistUnitSynchroFlag',
    'scanItemAddMethod',
  ])

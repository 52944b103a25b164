import { billFunctions } from '../src/core/pure/permissionTables'
import type { BillResource } from './bill'
import { holds } from './permissions'
import { Refusal, type Call } from './route'

/** The rights that allow each `m`; their spelling differs between bill types. */
const rightsOf: Record<string, readonly string[]> = {
  view: ['view'],
  create: ['add', 'save'],
  delete: ['del', 'delete'],
  copyBill: ['copy'],
  modify: ['save'],
  modifyBill: ['save'],
  submitBill: ['submit'],
  returnBill: ['drawback'],
  editAndCheck: ['check'],
  examineBill: ['check'],
  batchCheck: ['batch', 'check'],
  examineBackBill: ['unCheck'],
  reCheck: ['reCheck', 'rdCheck', 'recheck'],
  reCheckBill: ['reCheck'],
  batchReCheck: ['reCheck'],
  unReCheck: ['unReCheck', 'unRecheck', 'cancelRecheck'],
  unReCheckBill: ['unReCheck'],
  unRecheck: ['cancelRecheck'],
  unBatchRecheck: ['unReCheck'],
  submitStoreBillApproval: ['submitStoreBill'],
  unSubmitStoreBillApproval: ['unSubmitStoreBill'],
  agreedBillApproval: ['agreedBill'],
  refuseBillApproval: ['refuseBill'],
  weighBill: ['weighState', 'billWeighState'],
  unWeighBill: ['weighState', 'billWeighState'],
  endWeighBill: ['weighState', 'billWeighState'],
  sendBill: ['sendBillToSupplierEdi', 'sendbilltosupplieredi', 'sendEdi', 'sendToEDI'],
  reSendBillToEDI: ['reSendBillToSupplierEdi'],
  ediBackBill: ['backBillFromSupplierEdi', 'recallbillfromedi'],
  ediAgree: ['agree', 'agreeEDIPrice'],
  ediReturn: ['agree', 'agreeEDIPrice'],
  batchSendBillToSupplierMail: ['sendBillToSupplierMail'],
  createPlanByOrder: ['oftenGoodsPlan'],
  getStoreAmount: ['storeShow'],
  reduceBill: ['reduce'],
  refreshStockPriceParity: ['refresh'],
  updateSortingState: ['sorting'],
  batchUpdateSortingState: ['sorting'],
  refreshBill: ['refreshAccounts'],
  addItemsToDetail: ['addItemsInstock'],
  mustCheck: ['importMustItems'],
  importCheck: ['importCheckItems'],
  generateOrderBill: ['createOrder'],
  modifyBillAndDetail: ['createOrder'],
  editAndProcess: ['process'],
  cancelProcess: ['cancelprocess'],
  batchImport: ['combinedBatchImport'],
}

/**
 * Refuses an operation for which the account lacks the right. Operations without a right
 * of their own are allowed.
 */
export function checkRight({ world, account }: Call, { rights }: BillResource, order: string): void {
  const known = rights === undefined ? undefined : billFunctions.get(rights)
  const needed = (rightsOf[order] ?? [order]).find((code) => known?.has(code))
  if (needed && !holds(world, account, `${rights}.${needed}`)) throw new Refusal('您没有该操作的权限')
}

import { billFunctions } from '../src/core/pure/permissionTables'
import type { BillResource } from './bill'
import { holds } from './permissions'
import { Refusal, type Call } from './route'

/** What an order about a bill takes, by its `m`; bill types spell some rights in their own way. */
const rightsOf: Record<string, readonly string[]> = {
  list: ['view'],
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
  unReCheck: ['unReCheck', 'unRecheck', 'cancelRecheck'],
  unReCheckBill: ['unReCheck'],
  weighBill: ['weighState', 'billWeighState'],
  unWeighBill: ['weighState', 'billWeighState'],
  endWeighBill: ['weighState', 'billWeighState'],
}

/** Refuses an order that the account has no right to. Orders of which the bill type knows no right are free. */
export function checkRight({ world, account }: Call, { rights }: BillResource, order: string): void {
  const known = rights === undefined ? undefined : billFunctions.get(rights)
  const needed = (rightsOf[order] ?? [order]).find((code) => known?.has(code))
  if (needed && !holds(world, account, `${rights}.${needed}`)) throw new Refusal('您没有该操作的权限')
}

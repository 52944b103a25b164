import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import {
  auditTab,
  cloudList,
  purchaseFilter,
  type Listed,
  type PurchaseFilter,
} from '@/bill-common/cloud/cloudList'
import { callApi } from '@/server'
import { stockInBill4cld, type Header } from './family'
import { unscannedRule } from './params'

async function prepareAudit() {
  const rule = unscannedRule()
  const choice = rule === '0' ? await chooseUnscanned(rule) : undefined
  return (ids: string[]) =>
    callApi<{ message?: string }>('stockInBill4cld.checkMulity', choice, { data: { ...ids } })
}

export const listDefinition: BillListDefinition<Listed<Header>, PurchaseFilter> = {
  ...cloudList(stockInBill4cld),
  tabs: [auditTab, { type: 'weightStateCld', initial: null, body: ({ id }) => ({ weightState: id }) }],
  batch: [
    auditTicked(stockInBill4cld, {
      question: '确定要审核已选择单据吗?',
      prepare: prepareAudit,
      keepsList: true,
      keepsTicks: true,
    }),
  ],
  filter: purchaseFilter(),
}

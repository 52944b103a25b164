import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import {
  auditTab,
  cloudList,
  purchaseFilter,
  type Listed,
  type PurchaseFilter,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { stockOrderBill4cld, type Header } from './family'

/** The store that an order is for. */
const shopRow = lookupRow<{ shop?: Named }>({
  label: '门店',
  field: 'shop',
  title: '门店检索',
  placeholder: '请选择',
  find: (keyword) =>
    callApi<{ shops?: Named[] }>('common.getInShopListData', { data: { keyword } }).then(
      ({ shops = [] }) => shops,
    ),
})

const filter = purchaseFilter(shopRow)

export const listDefinition: BillListDefinition<Listed<Header>, PurchaseFilter> = {
  ...cloudList(stockOrderBill4cld),
  paged: true,
  tabs: [auditTab, { type: 'ediSendStateCld', initial: '0', body: ({ id }) => ({ billSendState: id }) }],
  batch: [auditTicked(stockOrderBill4cld)],
  filter: {
    ...filter,
    // The source is sent only with the first request after the filter page.
    body: (form, isAgain) => filter.body(isAgain ? { ...form, source: undefined } : form),
  },
}

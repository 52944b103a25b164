import QyBillBtn from './QyBillBtn.vue'
import QyFilterTab from './QyFilterTab.vue'
import QyItemNumberKeyboard from './QyItemNumberKeyboard.vue'
import QyItemRowEdit from './QyItemRowEdit.vue'
import QyOrderListContainer from './QyOrderListContainer.vue'
import QyOrderListFilter from './QyOrderListFilter.vue'
import QyOrderListHeader from './QyOrderListHeader.vue'
import QySearchBar from './QySearchBar.vue'
import QyStateTag from './QyStateTag.vue'

export type { BillButton } from './QyBillBtn.vue'

export const qyTags = {
  'qy-filter-tab': QyFilterTab,
  'qy-item-number-keyboard': QyItemNumberKeyboard,
  'qy-item-row-edit': QyItemRowEdit,
  'qy-order-list-filter': QyOrderListFilter,
  'qy-order-list-container': QyOrderListContainer,
  'qy-order-list-header': QyOrderListHeader,
  'qy-search-bar': QySearchBar,
  'qy-state-tag': QyStateTag,
  'qy-bill-btn': QyBillBtn,
}

type QyTags = typeof qyTags

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface GlobalComponents extends QyTags {}
}

import { businessTypesOf } from '../lookups'
import { userUrl } from '@/server'
import { choiceRow } from '../../bill-list/filterRows'
import { findEntries } from '../../findEntries'
import { entryRow, houseRow, shopRow, shopsOf, stateTab, type J4Form } from '../j4List'
import { isSupplementShown } from './receiptRows'

// Tabs and filter rows that the lists of a store's receipts share.

export const differenceTab = stateTab('差异状态', 'differenceFlag', [
  { id: '1', name: '有差异' },
  { id: '0', name: '无差异' },
])

export const supplierFilter = entryRow('供货商', 'supplierId', '供货商检索', {
  find: (keyword) => findEntries('suppliers', userUrl('/suppliers'), { keyword }),
})

/** The distribution centre that the goods come from. */
export const centreFilter = shopRow('配送中心', 'rdcId', '配送中心检索', { find: shopsOf(1) })

/** The store and warehouse that received the goods. Choosing another store keeps the chosen warehouse. */
export const placeFilters = (title: string) => [
  shopRow('门店', 'shopId', title, { find: shopsOf(0) }),
  houseRow('仓库', 'houseId', { shop: 'shopId', refusal: '请先选择门店!' }),
]

/** `m` selects the types that the server lists. */
export const businessTypeFilter = (m: string) =>
  entryRow('单据类型', 'businessType', '单据类型检索', {
    clearable: true,
    find: businessTypesOf({ m }),
  })

export const supplementFilter = choiceRow<J4Form>({
  label: '补单状态',
  field: 'openSupplement',
  title: '补单状态检索',
  shown: isSupplementShown,
  choices: () => [
    { id: '0', name: '非补单' },
    { id: '1', name: '补单' },
  ],
})

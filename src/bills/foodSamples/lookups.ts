import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { store } from '@/core/state/store'
import { $qyBaseApi, userUrl } from '@/server'
import type { Dish } from './record'

type Find<Entry> = Promise<Entry[]>

const foodUrl = (path = '') => `${$qyBaseApi.url}/accounts/food${path}`

/** Finds the organisations whose kitchens may keep samples. */
export const findShops = (keyword: string | null, paging: LookupPaging): Find<Named> =>
  findEntries('shops', userUrl('/shops'), {
    ...paging,
    m: 'getShopListForUserhouse',
    paged: true,
    keyword,
    orgFlag: 0,
    billType: 'foodSample',
  })

/** Finds the chefs of one organisation, or of all. */
export const findChefs = (keyword: string | null, paging: LookupPaging, orgId?: string): Find<Named> =>
  findEntries(
    'employeeDTOData',
    foodUrl(`/shop/${store.loginer.loginerShopId}/users/${store.loginer.loginerId}`),
    { ...paging, m: 'getChef', orgId, paged: true, keyword },
  )

export const findMeals = (keyword: string | null, paging: LookupPaging): Find<Named> =>
  findEntries('goodsMealsDTOData', foodUrl(), { ...paging, m: 'getMeals', paged: true, keyword })

/** Finds the dishes of a small class, or with `allFlag` "on" those of all organisations. */
export const findDishes = (
  searchText: string | null,
  paging: LookupPaging,
  fields: { foodsSmallType: string | null } | { allFlag: 'on' },
): Find<Dish> =>
  findEntries('foodDTOData', foodUrl(), { ...paging, m: 'getFoodslist', paged: true, searchText, ...fields })

import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import type { GoodsClass } from '@/bill-common/goods-picker/usePicker'
import type { LookupPaging } from '@/bill-common/popups/lookUp'
import { store } from '@/core/state/store'
import { $qyApi, $qyBaseApi } from '@/server'

type Shops = { shops?: Named[] }

const shopsOf = ({ shops = [] }: Shops) => shops

export const findStores = (keyword: string | null, paging: LookupPaging) =>
  $qyApi<Shops>('j4common.getListShop4ExceptPS')({ data: { keyword, ...paging } }).then(shopsOf)

export const findDishClasses = (shopId?: string): Promise<GoodsClass[]> =>
  findEntries('foodsTypes', `${$qyBaseApi.url}/accounts/food`, {
    m: 'getFoodTypelist',
    shopId,
    userId: store.loginer.loginerId,
  })

/** The warehouses that hold all of the goods. */
export const findHouses =
  (shopId: string | undefined, goodsIds: readonly (string | undefined)[], isBatch: boolean) =>
  (keyword: string | null, paging: LookupPaging) =>
    $qyApi<Shops>(isBatch ? 'j4common.selJoinListGoodsByHouse4Food' : 'j4common.selListGoodsByHouse4Food')({
      data: { keyword, ...paging, shopId, goodsId: goodsIds.join(',') },
    }).then(shopsOf)

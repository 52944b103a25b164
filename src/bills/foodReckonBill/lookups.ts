import type { Named } from '@/bill-common/family'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { callApi } from '@/server'

type Shops = { shops?: Named[] }

const shopsOf = ({ shops = [] }: Shops) => shops

export const findStores = (keyword: string | null, paging: LookupPaging) =>
  callApi<Shops>('j4common.getListShop4ExceptPS', { data: { keyword, ...paging } }).then(shopsOf)

/** Finds the warehouses that stock all of the given goods. */
export const findHouses =
  (shopId: string | undefined, goodsIds: readonly (string | undefined)[], isBatch: boolean) =>
  (keyword: string | null, paging: LookupPaging) =>
    callApi<Shops>(isBatch ? 'j4common.selJoinListGoodsByHouse4Food' : 'j4common.selListGoodsByHouse4Food', {
      data: { keyword, ...paging, shopId, goodsId: goodsIds.join(',') },
    }).then(shopsOf)

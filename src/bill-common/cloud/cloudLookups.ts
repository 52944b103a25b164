import { store } from '@/core/state/store'
import { callApi } from '@/server'
import type { Named } from '../family'
import type { GoodsClass } from '../goods-picker/useClassedList'

export interface Supplier extends Named {
  /** Whether the tax rates of lines may be changed. */
  editTaxesFlag?: boolean
}

type Find<Entry> = (keyword: string | null) => Promise<Entry[]>

const shopsOf = ({ shops }: { shops: Named[] }) => shops

/** The lookups that the cloud server's bills share. `fields` are sent together with the typed text. */
export const findCentres =
  (fields: object = {}): Find<Named> =>
  (keyword) =>
    callApi<{ shops: Named[] }>('common.getRdcListData', { data: { ...fields, keyword } }).then(shopsOf)

export const findHouses =
  (centreId = ''): Find<Named> =>
  (keyword) =>
    callApi<{ shops: Named[] }>('common.getStoreListData', centreId, { data: { keyword } }).then(shopsOf)

export const findSuppliers =
  (fields: object = {}): Find<Supplier> =>
  (keyword) =>
    callApi<{ suppliers?: Supplier[] }>('common.getSupplierListData', store.loginer.loginerShopId, {
      data: { ...fields, keyword },
    }).then(({ suppliers = [] }) => suppliers)

/** Finds the classes of the goods that a centre has or a supplier delivers, for a picker. */
export const findClasses = (ownerId?: string): Promise<GoodsClass[]> =>
  callApi<{ goodsTypes?: GoodsClass[] }>('common.getItemClass', ownerId).then(
    ({ goodsTypes = [] }) => goodsTypes,
  )

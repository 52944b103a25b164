import { shopWord } from '../../editions'
import type { Named } from '../../family'
import { houseRow, shopRow } from '../j4List'
import type { House } from '../../lines'

// A transfer has two sides: one organisation takes goods in, the other gives them out. Its three bills
// (application, shipment, receipt) use the same fields for them.

export interface TransferShop extends Named {
  /** 0: a store. */
  organType?: number | null
  /** The region that a store belongs to. */
  shopAreaId?: string | null
}

export interface TransferSides {
  inShopDTO?: TransferShop
  outShopDTO?: TransferShop
  inHouseDTO?: House
  outHouseDTO?: House
}

export const inShop = () => `调入${shopWord()}`
export const outShop = () => `调出${shopWord()}`

/** Filter rows of the lists. `m` selects the warehouses that the server offers. */
export const sideRows = {
  inShop: () => shopRow(inShop(), 'inShopId', `${inShop()}检索`),
  outShop: () => shopRow(outShop(), 'outShopId', `${outShop()}检索`),
  inHouse: (field: string, m?: string) =>
    houseRow('调入仓库', field, {
      shop: 'inShopId',
      refusal: `请先选择${inShop()}!`,
      title: '调入仓库检索',
      m,
    }),
  outHouse: (field: string, m?: string) =>
    houseRow('调出仓库', field, {
      shop: 'outShopId',
      refusal: `请先选择${outShop()}!`,
      title: '调出仓库检索',
      m,
    }),
}

import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { fallBackTo } from '@/ui/messages'
import type { Named } from '../family'
import { findEntries } from '../findEntries'
import { findItemUnits } from '../line-list/linePopups'
import type { BillLine, House, LineUnit } from '../lines'
import type { LookupPaging } from '@/ui/popups/lookUp'

// Lookups for headers and lines of the on-premises server's bills.

/** Finds the organisations that a bill can be made for. */
export const findShops = (keyword: string | null, _header: unknown, paging: LookupPaging): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops'), { ...paging, m: 'list4ShopOtherOrderBill4Edit', keyword })

/** Finds the business types of one kind of bills, which is given by `m` or `billType`. */
export const businessTypesOf =
  (kind: { m: string } | { billType: string }) =>
  (keyword: string | null): Promise<Named[]> =>
    findEntries('businessTypes', userUrl('/businessTypes'), { ...kind, keyword })

/** Finds the purchasers. A failed request counts as an empty list. */
export const findPurchasers = (
  keyword: string | null,
  shopId?: string,
  paging?: LookupPaging,
): Promise<Named[]> =>
  $qyHttp
    .requestGet<{ employeeDTOData?: Named[] }>({
      url: userUrl('/employee'),
      data: { m: 'getStockEmpList', shopId, keyword, ...paging },
      autoErrorMsg: false,
    })
    .then(({ employeeDTOData }) => employeeDTOData ?? [])
    .catch(fallBackTo([]))

/** Finds all units of a line's goods. */
export const findAllUnits = (line: BillLine): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`))

/** Finds the units of picked goods, where the server requires the user's id. */
export const findPickedUnits = (row: BillLine) => findItemUnits(row, { userId: store.loginer.loginerId })

const ordered = (shopId?: string) => ({ type: 0, unitLimit: true, shopId })

/** Finds the units in which an organisation orders a line's goods. */
export const findUnits = (line: BillLine, shopId?: string): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`), ordered(shopId))

/** Finds the units in which an organisation orders goods that are being picked. */
export const findPickedOrderUnits = (row: BillLine, shopId?: string) => findItemUnits(row, ordered(shopId))

/** Finds the warehouses for an organisation's orders, receipts and issues; all of them without `paging`. */
export const findHouses = (
  keyword: string | null,
  shopId?: string,
  paging?: LookupPaging,
): Promise<House[]> =>
  findEntries('shops', userUrl('/houses', shopId), {
    m: 'list4ShopOrderBill',
    ...(paging && { ...paging, paged: true }),
    keyword,
  })

/** Returns the start of an organisation's next account period, if it has one. */
export const nextPeriod = (shopId?: string): Promise<number | undefined> =>
  findEntries<{ beginDate?: number }>('shopAccountPeriods', userUrl('/nextaccountperiod', shopId)).then(
    ([period]) => period?.beginDate,
  )

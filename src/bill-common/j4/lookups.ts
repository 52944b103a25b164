import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { fallBackTo } from '@/ui/messages'
import type { Named } from '../family'
import { findEntries } from '../findEntries'
import { findItemUnits } from '../line-list/linePopups'
import type { BillLine, House, LineUnit } from '../lines'
import type { LookupPaging } from '../popups/lookUp'

// What the bills of the on-premises server look up for their headers and lines.

/** The organisations that a bill can be made for. */
export const findShops = (keyword: string | null, _header: unknown, paging: LookupPaging): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops'), { ...paging, m: 'list4ShopOtherOrderBill4Edit', keyword })

/** The business types of a kind of bills, which the server knows by `m` or by `billType`. */
export const businessTypesOf =
  (kind: { m: string } | { billType: string }) =>
  (keyword: string | null): Promise<Named[]> =>
    findEntries('businessTypes', userUrl('/businessTypes'), { ...kind, keyword })

/** The purchasers; a list that does not come is an empty one. */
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

/** All units of a line's goods. */
export const findAllUnits = (line: BillLine): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`))

/** The units of picked goods, where the server wants to know who picks them. */
export const findPickedUnits = (row: BillLine) => findItemUnits(row, { userId: store.loginer.loginerId })

const ordered = (shopId?: string) => ({ type: 0, unitLimit: true, shopId })

/** The units in which an organisation orders the goods of a line. */
export const findUnits = (line: BillLine, shopId?: string): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`), ordered(shopId))

/** The same for goods that are being picked. */
export const findPickedOrderUnits = (row: BillLine, shopId?: string) => findItemUnits(row, ordered(shopId))

/** The warehouses whose goods an organisation orders, receives and issues: all of them, or a page for who gives one. */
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

/** When an organisation's next account period begins, if it has one. */
export const nextPeriod = (shopId?: string): Promise<number | undefined> =>
  findEntries<{ beginDate?: number }>('shopAccountPeriods', userUrl('/nextaccountperiod', shopId)).then(
    ([period]) => period?.beginDate,
  )

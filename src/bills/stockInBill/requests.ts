import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import type { House, LineUnit } from '@/bill-common/lines'
import type { LookupPaging } from '@/bill-common/popups/lookUp'
import { $qyHttp, userUrl } from '@/server'
import { BILL_TYPE, type StockInLine } from './record'

type Find<Entry> = Promise<Entry[]>

export const findShops = (keyword: string | null, paging: LookupPaging): Find<Named> =>
  findEntries('shops', userUrl('/shops'), { ...paging, m: 'list4ShopOtherOrderBill4Edit', keyword })

export const findBusinessTypes = (keyword: string | null): Find<Named> =>
  findEntries('businessTypes', userUrl('/businessTypes'), { m: 'list4ShopStockInBillEdit', keyword })

/** The first 50 suppliers of an organisation. */
export const findSuppliers = (searchText: string | null, shopId?: string): Find<Named> =>
  $qyHttp
    .requestPost<{ suppliers?: Named[] }>({
      url: userUrl('/suppliers', shopId),
      data: { paged: true, size: 50, start: 0, searchText },
    })
    .then(({ suppliers }) => suppliers ?? [])

/** The purchasers; a list that does not come is an empty one. */
export const findPurchasers = (keyword: string | null, shopId?: string): Find<Named> =>
  $qyHttp
    .requestGet<{ employeeDTOData?: Named[] }>({
      url: userUrl('/employee'),
      data: { m: 'getStockEmpList', shopId, keyword },
      autoErrorMsg: false,
    })
    .then(({ employeeDTOData }) => employeeDTOData ?? [])
    .catch(() => [])

export const findUnits = (line: StockInLine, shopId?: string): Find<LineUnit> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`), { type: 0, unitLimit: true, shopId })

/** The warehouses that goods can be received into. */
export const findHouses = (keyword: string | null, shopId?: string): Find<House> =>
  findEntries('shops', userUrl('/houses', shopId), { m: 'list4ShopOrderBill', keyword })

/** When an organisation's next account period begins, if it has one. */
export const nextPeriod = (shopId?: string): Promise<number | undefined> =>
  findEntries<{ beginDate?: number }>('shopAccountPeriods', userUrl('/nextaccountperiod', shopId)).then(
    ([period]) => period?.beginDate,
  )

/** Where scanned goods are received. */
interface ReceivingPlace {
  shopId?: string
  houseId?: string
  supplierId?: string
}

/** The line that the server makes of a QR code's content, if it knows the goods. */
export const readQrCode = (
  qrCodeContent: string,
  { shopId, ...place }: ReceivingPlace,
  billId = '',
): Promise<StockInLine | undefined> =>
  $qyHttp
    .requestPost<{ storeBillDetailDTO?: StockInLine }>({
      url: userUrl('/getscancodedata', shopId),
      query: { qrCodeContent, ...place, billType: String(BILL_TYPE), billId },
    })
    .then(({ storeBillDetailDTO }) => storeBillDetailDTO)

/** Like `findByBarCode` of the kit, with the prices that hold for a delivery. */
export const findPickableByBarCode = (
  code: string,
  { shopId, ...place }: ReceivingPlace,
  workDate?: number,
): Promise<StockInLine | undefined> =>
  $qyHttp
    .requestPost<{ billAndDetails?: StockInLine[] }>({
      url: userUrl(`/goods/barCode/${encodeURIComponent(code)}`, shopId),
      data: { workDate, ...place, billType: `${BILL_TYPE}_0` },
    })
    .then(({ billAndDetails }) => billAndDetails?.[0])

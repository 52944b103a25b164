import type { Named } from '@/bill-common/family'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { readPlainCode } from '@/bill-common/scan/codes'
import { $qyHttp, userUrl } from '@/server'
import { BILL_TYPE, type Line } from './record'

type Find<Entry> = Promise<Entry[]>

export const findBusinessTypes = businessTypesOf({ m: 'list4ShopStockInBillEdit' })

/** Finds the first 50 suppliers of an organisation. */
export const findSuppliers = (searchText: string | null, shopId?: string): Find<Named> =>
  $qyHttp
    .requestPost<{ suppliers?: Named[] }>({
      url: userUrl('/suppliers', shopId),
      data: { paged: true, size: 50, start: 0, searchText },
      reads: true,
    })
    .then(({ suppliers }) => suppliers ?? [])

/** The organisation and warehouse that receive scanned goods, and their supplier. */
interface ReceivingPlace {
  shopId?: string
  houseId?: string
  supplierId?: string
}

/** Has the server turn the content of a QR code into a line. */
export const readQrCode = (code: string, { shopId, ...place }: ReceivingPlace, billId = '') =>
  readPlainCode<Line>(code, { shopId, query: { ...place, billType: BILL_TYPE, billId } })

/** Like `findByBarCode` of the kit, but with the prices that apply to the delivery. */
export const findPickableByBarCode = (
  code: string,
  { shopId, ...place }: ReceivingPlace,
  workDate?: number,
): Promise<Line | undefined> =>
  $qyHttp
    .requestPost<{ billAndDetails?: Line[] }>({
      url: userUrl(`/goods/barCode/${encodeURIComponent(code)}`, shopId),
      data: { workDate, ...place, billType: `${BILL_TYPE}_0` },
      reads: true,
    })
    .then(({ billAndDetails }) => billAndDetails?.[0])

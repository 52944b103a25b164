import type { Named } from '@/bill-common/family'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { askCode } from '@/bill-common/scan/askCode'
import { callApi, $qyHttp, shopUrl, userUrl } from '@/server'
import type { LineGoods } from '@/bill-common/lines'
import type { Header, Line } from './record'

export const findBusinessTypes = (
  keyword: string | null,
  _record: unknown,
  paging: LookupPaging,
): Promise<Named[]> =>
  callApi<{ businessTypes?: Named[] }>('checkBill.getBusinessTypes', {
    data: { paged: true, billType: '2_1', selAll: 'on', keyword, ...paging },
  }).then(({ businessTypes = [] }) => businessTypes)

/** Finds goods of the bill's warehouse on its date. `m` names the server's list, `search` narrows it. */
export const findGoods = (
  { shopDTO, houseDTO, businessDate }: Header,
  m: string,
  search: object,
  loading?: boolean,
): Promise<LineGoods[]> =>
  $qyHttp
    .requestPost<{ goods?: LineGoods[] }>({
      url: userUrl('/goods', shopDTO?.id),
      query: { m },
      data: { houseId: houseDTO?.id, paged: true, removeIds: [], workDate: businessDate, ...search },
      loading,
      reads: true,
    })
    .then(({ goods = [] }) => goods)

/** Has the server make lines of goods, with their book amounts. */
export const makeLines = (
  { id, houseDTO, businessDate }: Header,
  goods: readonly (LineGoods | null | undefined)[],
): Promise<Line[]> =>
  $qyHttp
    .requestPost<{ checkBillDetails?: Line[] }>({
      url: shopUrl(`/checkbills/${id}/details`),
      reads: true,
      data: goods.map((one) => ({
        billId: id,
        goodsDTO: { id: one?.id },
        houseId: houseDTO?.id,
        workDate: businessDate,
      })),
    })
    .then(({ checkBillDetails = [] }) => checkBillDetails)

/** Finds the line for a QR code; empty if the warehouse doesn't have the goods. */
export const findByQrCode = (
  qrCodeContent: string,
  { shopDTO, houseDTO }: Header,
  more: object = {},
): Promise<Line | null | undefined> =>
  askCode(() =>
    $qyHttp.requestPost<{ checkDetailDTO?: Line | null }>({
      url: userUrl('/getscancodedata', shopDTO?.id),
      query: { qrCodeContent, houseId: houseDTO?.id, billType: 2, ...more },
      reads: true,
    }),
  ).then(({ checkDetailDTO }) => checkDetailDTO)

import { clearAfter } from '@/bill-common/actions'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import type { House } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { $qyHttp, userUrl } from '@/server'
import { runAction } from '@/ui/messages'
import { checkShops } from './checks'
import { dateLabel, isOn, type Bill, type Header } from './record'
import { inShop, outShop, type TransferShop } from '@/bill-common/j4/transfers/sides'

/** The differences between the rows of the two organisations. */
const inSide = {
  shopField: 'inShopDTO',
  houseField: 'inHouseDTO',
  shopLabel: inShop,
  houseLabel: '调入仓库',
  shops: '/inshops',
  otherShop: ({ outShopDTO }: Header) => ({ outShopId: outShopDTO?.id }),
  houses: 'getInHouses',
  check: (shop: TransferShop, { outShopDTO }: Header) => checkShops(shop, outShopDTO),
} as const

const outSide = {
  shopField: 'outShopDTO',
  houseField: 'outHouseDTO',
  shopLabel: outShop,
  houseLabel: '调出仓库',
  shops: '/outshops',
  otherShop: ({ inShopDTO }: Header) => ({ inShopId: inShopDTO?.id }),
  houses: 'getOutHouses',
  check: (shop: TransferShop, { inShopDTO }: Header) => checkShops(inShopDTO, shop),
} as const

type Side = typeof inSide | typeof outSide

const findHouses = (m: string, shopId = '', searchText: string | null = null): Promise<House[]> =>
  $qyHttp
    .requestPost<{ shops?: House[] }>({
      url: userUrl('/houses', shopId),
      query: { m },
      data: { searchText },
      reads: true,
    })
    .then(({ shops = [] }) => shops)

/** Presets the first warehouse of a newly chosen organisation. */
async function takeFirstHouse(header: Header, { shopField, houseField, houses }: Side): Promise<void> {
  const shopId = header[shopField]?.id
  header[houseField] = {}
  const [first] = await findHouses(houses, shopId)
  if (first && header[shopField]?.id === shopId) header[houseField] = first
}

/** Presets the user's organisation as the receiving side, unless the sending side may apply, too. */
export async function presetInSide(header: Header): Promise<void> {
  if (isOn('shopMoveOutAdd')) return
  const [shop] = await findEntries<TransferShop>('shops', userUrl('/inshopDefault'))
  if (!shop || header.inShopDTO?.id) return
  header.inShopDTO = shop
  await takeFirstHouse(header, inSide)
}

function sideRows(bill: Bill, side: Side) {
  const { shopField, houseField, shopLabel, houseLabel, shops, otherShop, houses, check } = side
  const needsShop = `请先选择${shopLabel()}！`
  const clearLines = clearAfter(bill, shopField, `更换${shopLabel()}会清空品项,是否继续?`)
  return [
    lookupRow<Header, TransferShop>({
      label: shopLabel(),
      field: shopField,
      title: `${shopLabel()}检索`,
      find: (keyword, header) => findEntries('shops', userUrl(shops), { ...otherShop(header), keyword }),
      async before(header, shop) {
        check(shop, header)
        await clearLines()
      },
      after: (header) => void runAction(() => takeFirstHouse(header, side)),
    }),
    lookupRow<Header, House>({
      label: houseLabel,
      field: houseField,
      title: `${houseLabel}检索`,
      takesAgain: true,
      refusal: (header) => !header[shopField]?.id && (header.id ? needsShop : refuse(needsShop)),
      find: (keyword, header) => findHouses(houses, header[shopField]?.id, keyword),
      before: clearAfter(bill, houseField, `更换${houseLabel}会清空品项,是否继续?`),
    }),
  ]
}

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      ...sideRows(bill, inSide),
      ...sideRows(bill, outSide),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      dateRow({ label: dateLabel(), field: 'businessDate', disabled: () => !isOn('editWorkDate') }),
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: businessTypesOf({ billType: '6_1' }),
      }),
    ],
  },
  { name: '更多', rows: [...makerRows, manualCodeRow, memoRow] },
]

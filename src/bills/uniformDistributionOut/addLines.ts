import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { stockHouses } from '@/bill-common/j4/lines/stockPicker'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { findEntries } from '@/bill-common/findEntries'
import { liveLines, pairOf, type House, type HousePair, type LineUnit } from '@/bill-common/lines'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { readNumber } from '@/core/pure/numbers'
import { $qyHttp, userUrl } from '@/server'
import { scanIntoPicker } from './codes'
import { checkHeader } from './headerRows'
import { money } from './lineMoney'
import { amount, lineCell } from './lineRules'
import { allows, houseLabel, houseOf, isOn, type Bill, type Line } from './record'

interface OfferedLine extends Line {
  /** The price that the store pays. */
  pricePlanDTO?: { price?: number; taxes?: number; unit?: LineUnit } | null
}

/** Sets the price of offered goods from the store's price plan; 0 without one. */
function priceRow({ pricePlanDTO, ...row }: OfferedLine): Line {
  const { unit, ...plan } = pricePlanDTO ?? {}
  const [price, taxes] = [readNumber(plan.price), readNumber(plan.taxes)]
  return {
    ...row,
    price: money.round(price),
    sendTaxes: taxes,
    taxPrice: money.round(price * (1 + taxes)),
    unitDTO: unit ?? row.unitDTO,
  }
}

function pairPicker(bill: Bill, pair: HousePair): PickerDefinition<Line> {
  const { header } = bill
  const { out, into } = pair
  const shopId = header.inShopDTO?.id
  const url = userUrl('/distributionOutDetails', shopId)
  const body = {
    shopId,
    rdcId: header.rdcDTO?.id,
    outHouseId: out.id,
    inHouseId: into.id,
    workDate: header.businessDate,
  }
  const find = (code: string) =>
    $qyHttp
      .requestPost<{ billAndDetails?: OfferedLine[] }>({
        url: `${url}/barCode/${encodeURIComponent(code)}`,
        data: { goodsTypeId: null, ...body },
        reads: true,
      })
      .then(({ billAndDetails: [line] = [] }) => line && priceRow(line))

  return j4Picker<Line>({
    amount,
    money,
    locks: weighedLocks,
    classesOf: shopId,
    url,
    body,
    classField: 'goodsTypeId',
    noText: '',
    prepareRow: priceRow,
    assistIsAside: true,
    tellsDeleted: true,
    scan: scanIntoPicker({ bill, pair, find }),
    handBack: (line) => ({
      ...line,
      outHouseDTO: line.outHouseDTO ?? out,
      shopHouseDTO: line.shopHouseDTO ?? into,
    }),
  })
}

/** Lets the user choose two warehouses, and pick goods that go from one to the other. */
export async function addLines(bill: Bill): Promise<void> {
  checkHeader(bill)
  const { rdcDTO, inShopDTO } = bill.header
  const hasOneSender = !isOn('sysMultiOutHouseForTPC')
  const last = liveLines(bill.lines).pop()

  await fillHouse(bill, {
    title: '编辑统配出库单明细',
    addText: '添加发货仓库',
    houseOf,
    houseLabel,
    cell: lineCell(bill),
    canDelete: true,
    lookup: stockHouses(rdcDTO?.id),
    second: {
      addText: '添加收货仓库',
      missing: '请先选择发货仓库!',
      first: hasOneSender ? last?.outHouseDTO : undefined,
      firstChoice: !allows(bill.header, 'outHouses') ? 'never' : hasOneSender ? 'once' : undefined,
      lookup: {
        title: '仓库检索',
        find: (keyword) =>
          findEntries<House>('shops', userUrl('/houses', inShopDTO?.id), {
            keyword,
            m: 'list4DistributionOutBillTC',
          }),
      },
      join: pairOf,
    },
    picker: (pair) => pairPicker(bill, pair as HousePair),
  })
}

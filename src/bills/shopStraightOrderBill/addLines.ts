import { refuseWhileOpen, type Refusal } from '@/bill-common/actions'
import { findEntries } from '@/bill-common/findEntries'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { ownUnit, type PricePlan } from '@/bill-common/j4/figures/pricePlan'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { pairOf, type House, type HousePair } from '@/bill-common/lines'
import type { Lookup } from '@/ui/popups/lookUp'
import { roundMoney } from '@/bill-common/round'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { userUrl } from '@/server'
import { money } from './lineMoney'
import { amount, lineCell } from './lineRules'
import { houseOf, isOn, type Bill, type Header, type Line } from './record'

interface OfferedLine extends Line {
  /**
   * The prices for the store, and those for the centre (`stock…`). `getPriceWay` 1: prices apply to a fixed unit; for
   * goods without bar codes that is their base unit.
   */
  pricePlanDTO?:
    | (PricePlan & {
        getPriceWay?: string | number
        stockTax?: number
        stockPrice?: number
        stockPriceWithTax?: number
      })
    | null
}

/** Takes the prices of a row from its plan; without a plan they are 0. Cost prices always apply to the plan's unit. */
function priceRow(row: OfferedLine): Line {
  const { pricePlanDTO, goodsDTO, unitDTO } = row
  const plan = pricePlanDTO ?? {}
  const isFixed = String(plan.getPriceWay) === '1'
  const planned = goodsDTO?.barCodeFlag === '0' ? ownUnit(goodsDTO) : { ...(plan.unit ?? unitDTO) }
  const unit = isFixed ? planned : unitDTO
  const inUnit = (price: unknown) => roundMoney(readNumber(price) * unitFactor(unit, plan.unit))
  return {
    ...row,
    unitDTO: unit,
    price: inUnit(plan.price),
    taxPrice: inUnit(plan.priceWithTax),
    taxes: readNumber(plan.taxes),
    costPrice: roundMoney(plan.stockPrice),
    costTaxPrice: roundMoney(plan.stockPriceWithTax),
    costTaxes: readNumber(plan.stockTax),
  }
}

const missing = ({ id }: Header): Refusal<Header>[] => [
  {
    applies: ({ businessDate }) => !businessDate,
    message: '请先选择业务日期!',
    toast: id ? 'fail' : 'top',
  },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ shopDTO }) => !shopDTO?.id, message: '请先选择门店!' },
  { applies: ({ supplierDTO }) => !supplierDTO?.id, message: '请先选择供货商!' },
]

const housesOf = (shopId: string | undefined, m: string): Lookup<House> => ({
  title: '仓库检索',
  find: (keyword, paging) =>
    findEntries('shops', userUrl('/houses', shopId), { ...paging, m, paged: true, keyword }),
})

function pairPicker({ header }: Bill, { out, into }: HousePair): PickerDefinition<Line> {
  const { shopDTO, supplierDTO, rdcDTO, businessDate, expressFlag } = header
  return j4Picker<Line>({
    amount,
    money,
    locks: weighedLocks,
    classesOf: shopDTO?.id,
    url: userUrl('/goods', shopDTO?.id),
    m: 'getListByKeyword4ShopStraight',
    rowsKey: 'stockOrderBillDetails',
    body: {
      shopId: shopDTO?.id,
      supplierId: supplierDTO?.id,
      rdcId: rdcDTO?.id,
      outHouseId: out.id,
      inHouseId: into.id,
      workDate: businessDate,
      expressFlag,
      bType: 14,
      sType: 0,
    },
    classField: 'goodsTypeId',
    noText: '',
    prepareRow: priceRow,
    tellsDeleted: true,
    handBack: (line) =>
      nameAssistUnit({
        ...line,
        outHouseDTO: line.outHouseDTO ?? out,
        houseDTO: line.houseDTO ?? into,
      }),
  })
}

/** Lets the user choose a warehouse of the centre and one of the store, and pick goods that pass through both. */
export async function addLines(bill: Bill): Promise<void> {
  refuseWhileOpen(missing(bill.header))(bill, {})
  const { rdcDTO, shopDTO } = bill.header
  const addText = '添加发货仓库'

  await fillHouse(bill, {
    title: '编辑直通订货单明细',
    addText,
    houseOf,
    houseLabel: '出库仓库：',
    cell: lineCell(bill),
    canDelete: true,
    lookup: housesOf(rdcDTO?.id, 'list4ShopOutHoserOrderBill'),
    second: {
      addText: '添加收货仓库',
      missing: '请先选择发货仓库!',
      lookup: housesOf(shopDTO?.id, 'list4ShopInHoserOrderBill'),
      firstText: ({ name }) => `${addText}（当前仓库:${name}）`,
      join: pairOf,
    },
    join: isOn('ShopStraightInGoodsRepeat') && ((held, picked) => [...held, ...picked]),
    picker: (pair) => pairPicker(bill, pair as HousePair),
  })
}

/*
 * Defines transfer bills between the warehouses of one centre, and the goods picker that goes with
 * them. Lines for the sample bills come from `moved`, which sets amounts but no money. The money
 * is worked out in `complete`, which also swaps the sent warehouses for full records, and
 * `summary` then adds up the line totals. The picker route is separate: it renames the fields of
 * flat goods rows.
 */
import { refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { goods } from '../data/goods'
import { centre, warehouses } from '../data/organisations'
import { named } from '../data/records'
import { billLine, pickFlatGoods, round } from '../pickLines'
import type { Route } from '../route'
import type { Fields } from '../types'

/**
 * Taken by position, so the order of the centre's warehouses in the data decides which is which.
 */
const [vegetables, frozen, dry] = warehouses.filter(({ shopId }) => shopId === centre.id)

/**
 * `more` is spread last, so it can replace any field set here. `assistUnit` is lifted from the
 * goods record to the line itself.
 */
function moved(code: string, busUnitInAmount: number, more: Fields = {}): Fields {
  const line = billLine(code)
  const { assistUnit } = line.goodsDTO as Fields
  return { ...line, busUnitInAmount, assistUnit, inAssistAmount: 1, ...more }
}

/**
 * Tax is the difference of the two rounded totals, so the three amounts agree. For 12 units at 5,
 * or 6 with tax, it gives 60, 72 and 12.
 */
function moneyOf({ busUnitInAmount, price, taxPrice }: Fields): Fields {
  const inMoney = round(Number(busUnitInAmount) * Number(price))
  const inMoneyWithTax = round(Number(busUnitInAmount) * Number(taxPrice))
  return { inMoney, inMoneyWithTax, taxInMoney: round(inMoneyWithTax - inMoney) }
}

/**
 * A warehouse with an unknown id stays as it was sent.
 */
const withName = (house: unknown) =>
  warehouses.find(({ id }) => id === (house as Fields | undefined)?.id) ?? house

const header = {
  rdcDTO: centre,
  businessTypeDTO: named('0430_0400_0100', '中心内其他调拨'),
  billTypeId: '0430_0400_0100',
  billEmp: '李强',
  billMemo: '',
}

/** A bill of the maximum length, to try the screens with. */
const longBill = () =>
  Array.from({ length: 500 }, (_, index) => {
    // The index wraps around, so goods repeat when there are fewer than 500.
    const { code } = goods[index % goods.length] ?? {}
    // Amounts run from 1 to 20 and start again: index 20 gives amount 1, number 21 and batch P21.
    return moved(code ?? '', (index % 20) + 1, { num: index + 1, batchCode: `P${index + 1}` })
  })

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'centerInside4cld',
    rights: 'centerInside4cld',
    numberPrefix: 'ZXDB',
    preset: { weightState: '0' },
    filters: {
      outHouseId: refersTo('outStore'),
      inHouseId: refersTo('inStore'),
      businessTypes: refersTo('businessTypeDTO'),
    },
    // Changes the bill in place and overwrites money that the lines already hold.
    complete(bill) {
      bill.outStore = withName(bill.outStore)
      bill.inStore = withName(bill.inStore)
      for (const line of bill.details) Object.assign(line, moneyOf(line))
    },
    // A line without `inMoney` counts as 0.
    summary: ({ details }) => ({
      sumInMoney: round(details.reduce((sum, line) => sum + Number(line.inMoney ?? 0), 0)),
    }),
    seed: () => [
      {
        ...header,
        businessDate: daysAgo(20),
        outStore: dry,
        inStore: vegetables,
        billMemo: '年底盘点前归位',
        details: longBill(),
      },
      {
        ...header,
        businessDate: daysAgo(2),
        billStateFlag: '3',
        outStore: vegetables,
        inStore: frozen,
        details: [moved('3003', 12, { num: 1 })],
      },
      {
        ...header,
        businessDate: daysAgo(1),
        billStateFlag: '1',
        outStore: dry,
        inStore: vegetables,
        details: [moved('4001', 6, { num: 1 }), moved('4002', 3, { num: 2 })],
      },
      {
        ...header,
        outStore: vegetables,
        inStore: frozen,
        details: [moved('1101', 20, { num: 1 }), moved('1002', 8, { num: 2, memo: '易碎' })],
      },
    ],
  }),
]

export const routes: Route[] = [
  {
    path: '/accounts/:account/centerInside4cld/dt/itemselect',
    answer: (call) =>
      pickFlatGoods(call).map((row) => ({
        id: row.goodsId,
        name: row.goodsName,
        code: row.goodsCode,
        spec: row.goodsSpec,
        sign: row.goodsSign,
        imgUrl: row.goodsImgUrl,
        busUnit: row.unitId,
        busUnitRatio: row.unitValue,
        busPrice: row.busPrice,
        taxesPrice: row.taxesPrice,
        taxes: row.taxes,
        assistUnit: row.assistUnit,
        assistUnitFlag: row.assistUnitFlag,
        assistUnitRatio: row.assistUnitRatio,
      })),
  },
]

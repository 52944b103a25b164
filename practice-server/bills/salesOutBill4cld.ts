/*
 * Defines the centre's own bills for outside sales, with three example bills, and the routes for
 * picking or scanning goods to sell. The resource name is the same as that of the stores' sales
 * bills, but `server: 'cld'` on the bills and on both routes sets them apart.
 */
import { centreHeader, centreHouses, users } from '../centreLines'
import { pickSoldGoods, scanSoldGoods, sentLine } from '../centreGoods'
import { madeByHand, refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { customers } from '../data/partners'
import { named } from '../data/records'
import { sumOf } from '../pickLines'
import type { Route } from '../route'

const [, frozen] = centreHouses
const [school, hotPot] = customers

/**
 * The centre's usual header comes first, so the fields below win over it. The customer stands in
 * `inShopDTO`, where other bills of the centre may have a store.
 */
const header = {
  ...centreHeader,
  businessTypeDTO: named('0430_0020_0300', '中心外销出库单'),
  inShopDTO: school,
  linkDTO: { consigneeNlame: '周敏', consigneePhone: '028-5550201', consigneeAddress: '学府路1号' },
}

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'salesout',
    rights: 'salesOutBill4cld',
    numberPrefix: 'WXCK',
    preset: { createWay: 0, sourceName: '手工录入' },
    filters: { sourceId: madeByHand(0), subCustomerId: refersTo('subCustomerDTO') },
    // The total is the amount with tax, not the net one.
    summary: (bill) => ({ sumOutMoneyWithTax: sumOf(bill, 'outMoneyWithTax') }),
    // The second bill replaces the preset `createWay` and `sourceName` to look as if it came from
    // an order, which gives the source filter something to tell apart.
    seed: () => [
      {
        ...header,
        businessDate: daysAgo(4),
        billStateFlag: '3',
        subCustomerDTO: named('k11', '市一中学东校区'),
        details: [sentLine('3003', 5, { outHouseDTO: frozen })],
      },
      {
        ...header,
        businessDate: daysAgo(2),
        createWay: 1,
        sourceName: '订单生成',
        pickerId: users[1]?.id,
        pickerName: users[1]?.name,
        details: [sentLine('1002', 6, { batchCode: 'P1' }), sentLine('2103', 80, { outHouseDTO: frozen })],
      },
      {
        ...header,
        inShopDTO: hotPot,
        linkDTO: null,
        details: [sentLine('1101', 20), sentLine('3003', 8, { outHouseDTO: frozen })],
      },
    ],
  }),
]

const user = '/accounts/:account/users/:user'

export const routes: Route[] = [
  { server: 'cld', path: `${user}/salesoutbilldetails`, answer: pickSoldGoods },
  { server: 'cld', path: `${user}/salesoutbilldetails/scancode`, answer: scanSoldGoods },
]

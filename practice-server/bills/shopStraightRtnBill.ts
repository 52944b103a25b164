/*
 * Defines straight returns from a store through the centre: `returned` builds the seed lines,
 * `summary` totals them with tax, and `importable` supplies the import route.
 */
import { defineBill } from '../billResource'
import { centre, stores } from '../data/organisations'
import { suppliers } from '../data/partners'
import { sumOf } from '../pickLines'
import { importable, returned } from '../returns'
import type { Route } from '../route'

const [store] = stores
const header = { shopDTO: store, rdcDTO: centre, supplierDTO: suppliers[0], billEmp: '王芳' }

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'shopStraightRtn',
    rights: 'shopStraightRtnBill',
    numberPrefix: 'ZTTH',
    todo: { group: '入库管理', code: 'shopStraightRtnBill', name: '门店直通退货单' },
    summary: (bill) => ({ sumTaxOutMoney: sumOf(bill, 'outMoneyWithTax') }),
    seed: () => [
      { ...header, details: [returned('1002', 2)] },
      { ...header, details: [returned('1101', 5), returned('2003', 20)] },
    ],
  }),
]

/**
 * The name passed here is the same as the bill's `resource`, so change both together.
 */
export const routes: Route[] = [importable('shopStraightRtn')]

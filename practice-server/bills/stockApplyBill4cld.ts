/*
 * Serves the centre's own requisitions on the `cld` server, with seed bills made from `centreLine`
 * and pickers for goods and users. Its audit can turn into a dialogue: `check` refuses with a
 * question, and the client repeats the call with its answer in the body.
 */
import { centreHeader, centreHouses, centreLine, users } from '../centreLines'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { named } from '../data/records'
import { page } from '../lookup'
import { pickFlatGoods } from '../pickLines'
import { Refusal, type Route } from '../route'
import type { Fields } from '../types'

const [vegetables, frozen] = centreHouses

const header = {
  ...centreHeader,
  businessTypeDTO: named('0450_0025_0300', '中心采购申请单'),
}

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'applyBill',
    rights: 'stockApplyBill4cld',
    numberPrefix: 'ZXSQ',
    preset: { assignState: '0' },
    operations: {
      examineBill: {
        from: { billStateFlag: ['4', '1', '2'] },
        set: { billStateFlag: '3' },
        message: '审核成功',
        /** If this parameter is set, the audit first asks about the stock, then about the tax. */
        check({ world, body }) {
          if (!world.systemParams.centerApply_asksAtAudit) return
          const { hasNoticed, toContinue4Tax } = body as Fields
          // Nothing is remembered between calls, so the last one must carry both answers. A call
          // without flags gets the stock question, one with `hasNoticed: true` gets the tax
          // question, and one that adds `toContinue4Tax: '1'` passes. The types matter: the first
          // flag must be the boolean, the second the string.
          if (hasNoticed !== true) throw new Refusal('库存充足，是否继续申请？', 'isToContinue')
          if (toContinue4Tax !== '1') throw new Refusal('税率不一致，是否继续？', 'isToContinue4Tax')
        },
      },
    },
    // `billStateFlag` is given only for the first bill, whose '3' is the state that `examineBill`
    // sets and doesn't accept as a starting point.
    seed: () => [
      {
        ...header,
        businessDate: daysAgo(8),
        arriveDate: daysAgo(6),
        billStateFlag: '3',
        assignState: '2',
        details: [centreLine('3003', 20, frozen)],
      },
      {
        ...header,
        businessDate: daysAgo(3),
        arriveDate: daysAgo(1),
        fatherId: 'plan1',
        details: [centreLine('1101', 30, vegetables, { entryFlag: '3' }), centreLine('1103', 12)],
      },
      {
        ...header,
        businessDate: daysAgo(1),
        arriveDate: daysAgo(0),
        details: [centreLine('1002', 24), centreLine('2102', 10, frozen), centreLine('1101', 15)],
      },
    ],
  }),
]

const resource = '/accounts/:account/applyBill'

export const routes: Route[] = [
  { path: `${resource}/users/:user/centerInDetails`, answer: pickFlatGoods },
  { path: `${resource}/users/:user/centerInUsers`, answer: (call) => page(call, users) },
]

import { defineBill } from '../billResource'
import { same } from '../billStates'
import { centre, stores } from '../data/organisations'
import { businessTypes } from '../data/terms'
import { sumOf } from '../pickLines'
import { auditReturned, importable, returned } from '../returns'
import type { Route } from '../route'

const [store] = stores
const header = { shopDTO: store, rdcDTO: centre, businessTypeDTO: businessTypes[0], billEmp: '王芳' }

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'distributionRtn',
    numberPrefix: 'PSTH',
    posted: ['weighBill', 'unWeighBill', 'endWeighBill'],
    todo: { group: '入库管理', code: 'uniformDistributionRtnBill', name: '统配退货单' },
    summary: (bill) => ({ sumTaxOutMoney: sumOf(bill, 'outMoneyWithTax') }),
    operations: same(['editAndCheck', 'batchCheck'], auditReturned),
    seed: () => [
      { ...header, details: [returned('1002', 2)] },
      {
        ...header,
        details: [
          returned('1101', 5),
          returned('2002', 3, { isWeightSign: true, netWeight: 3, grossWeight: 3.2 }),
          returned('1102', 1, { giftFlag: true, outMoney: 0, outMoneyWithTax: 0, taxOutMoney: 0 }),
        ],
      },
    ],
  }),
]

export const routes: Route[] = [importable('distributionRtn')]

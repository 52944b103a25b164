/*
 * Defines the bill by which a store returns goods to the centre, and lets it return goods by
 * batch. The batch list and the batch import share `batches`, which works out the remaining stock
 * from the stored returns on each call instead of keeping a counter. An import therefore lowers
 * the stock that the next call sees, provided its lines carry `batchStock`, because `goneBack`
 * counts only such lines.
 */
import { defineBill } from '../billResource'
import { checkRight } from '../billRights'
import { same } from '../billStates'
import { addBill, billsOf } from '../billStore'
import { centre, stores, warehouses } from '../data/organisations'
import { businessTypes } from '../data/terms'
import { search } from '../lookup'
import { billLine, round, sumOf } from '../pickLines'
import { auditReturned, importable, returned } from '../returns'
import { Refusal, type Route } from '../route'
import type { Fields } from '../types'
import type { World } from '../world'

const [store] = stores
/**
 * Shared by the seeds and by the bills that the batch import creates.
 */
const header = { shopDTO: store, rdcDTO: centre, businessTypeDTO: businessTypes[0], billEmp: '王芳' }

const returns = defineBill({
  server: 'j4',
  resource: 'distributionRtn',
  rights: 'uniformDistributionRtnBill',
  numberPrefix: 'PSTH',
  tells: ['recheck', 'weighing'],
  posted: ['weighBill', 'unWeighBill', 'endWeighBill'],
  todo: { group: '入库管理', code: 'uniformDistributionRtnBill', name: '统配退货单' },
  summary: (bill) => ({ sumTaxOutMoney: sumOf(bill, 'outMoneyWithTax') }),
  operations: same(['editAndCheck', 'batchCheck'], auditReturned),
  // The gift line sets all three sums to 0, so it adds nothing to the bill's total.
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
})

export const bills = [returns]

/** Returns how much of some goods has been returned by batch. */
const goneBack = (world: World, code: string): number =>
  billsOf(world, returns)
    .flatMap(({ details }) => details as Fields[])
    .filter((line) => line.batchStock && (line.goodsDTO as Fields).code === code)
    .reduce((sum, { busUnitOutAmount }) => sum + Number(busUnitOutAmount), 0)

/** The remaining stock of goods that the centre has shipped; chicken is tax-free. */
const batches = (world: World) =>
  [
    { code: '1101', shipped: 12, house: '厨房库' },
    { code: '2101', shipped: 4.5, house: '冷冻库' },
  ].flatMap(({ code, shipped, house }) => {
    // If 12 were shipped and 5 have gone back, 7 remain. Once everything is returned, the batch
    // disappears from the list.
    const stock = shipped - goneBack(world, code)
    if (stock <= 0) return []
    const { tax, ...line } = billLine(code)
    // With a rate of 0 the taxed price below equals the plain price.
    const taxes = code === '2101' ? 0 : tax
    return {
      ...{ ...line, taxes, taxPrice: round(Number(line.price) * (1 + Number(taxes))) },
      ...{ batchStock: stock, busUnitRatio: 1, costPrice: line.price, costTaxes: taxes },
      inHouseDTO: warehouses.find(({ name, shopId }) => name === house && shopId === store?.id),
    }
  })

export const routes: Route[] = [
  importable('distributionRtn'),
  {
    path: '/accounts/:shop/distributioninbills/users/:user',
    m: 'getCombinedBatchImportList',
    // The keyword narrows the list first; the warehouse is compared only if the call names one.
    answer: ({ world, fields }) => ({
      billBatchImport: search(batches(world), fields.keyword).filter(
        ({ inHouseDTO }) => !fields.houseId || fields.houseId === inHouseDTO?.id,
      ),
    }),
  },
  {
    path: '/accounts/:shop/distributionRtn/users/:user',
    m: 'batchImport',
    answer(call) {
      // The right is checked before anything is read or stored.
      checkRight(call, returns, 'batchImport')
      const { world, fields } = call
      const stocks = batches(world)
      const details = (fields.details as Fields[]).map(({ inHouseDTO, ...line }) => {
        const { code } = line.goodsDTO as Fields
        // Goods without a remaining batch count as a stock of 0, so any positive amount is
        // refused.
        const stock =
          stocks.find((batch: Fields) => (batch.goodsDTO as Fields).code === code)?.batchStock ?? 0
        // All lines are checked before `addBill` runs, so a refusal leaves no bill behind.
        if (Number(line.busUnitOutAmount) > stock) throw new Refusal('退货数量不能大于批次库存数量')
        // The warehouse that the goods came into is the one they now leave, hence the change of
        // name.
        return { ...line, outHouseDTO: inHouseDTO }
      })
      // The bill is stored with `billState` 1 directly, without going through the audit
      // operations.
      addBill(world, returns, { ...header, billState: 1 }, details)
      return { message: '批量生成退货单成功' }
    },
  },
]

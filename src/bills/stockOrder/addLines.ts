import { runSteps } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import { findEntries } from '@/bill-common/findEntries'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { findPickedOrderUnits } from '@/bill-common/j4/lookups'
import { priceByPlan } from '@/bill-common/j4/figures/pricePlan'
import { orderMoney } from '@/bill-common/j4/orders/supplierOrder'
import { addByHouse } from '@/bill-common/line-list/fillHouse'
import type { House } from '@/bill-common/lines'
import { importPlanLines } from '@/bill-common/order-plans/importPlanLines'
import { offersPlanLines, type OrderPlans } from '@/bill-common/order-plans/orderPlans'
import { round } from '@/bill-common/round'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { $qyHttp, userUrl } from '@/server'
import { checkHeader } from './checks'
import { amountCell, lineCell } from './lineRules'
import { BILL_TYPE, can, houseOf, isOn, type Bill, type Header, type Line } from './record'

const resource = 'stockOrderDetails'

/** Picks goods that the supplier delivers to a warehouse. */
function goodsOf({ shopDTO, supplierDTO, businessDate }: Header, house: House): PickerDefinition<Line> {
  const shopId = shopDTO?.id
  return j4Picker<Line>({
    amount: 'busUnitAmount',
    money: orderMoney,
    classesOf: shopId,
    url: userUrl(`/${resource}`, shopId),
    rowsKey: 'stockOrderBillDetails',
    body: {
      inHouseId: house.id,
      shopId,
      supplierId: supplierDTO?.id,
      workDate: businessDate,
      type: 0,
      unitLimit: true,
    },
    classField: 'goodsTypeId',
    prepareRow: priceByPlan,
    findUnits: (row) => findPickedOrderUnits(row, shopId),
    fixedUnits: !isOn('sysstockordermodifyunit'),
    tellsDeleted: true,
    handBack: (line) => nameAssistUnit({ ...line, houseDTO: line.houseDTO ?? { ...house } }),
  })
}

/** Sets the prices of lines from a plan to the usual ones. */
function priceAsUsual(line: Line): void {
  const tax = readNumber(line.consultTax)
  const taxPrice = round(readNumber(line.consultTaxPrice) * unitFactor(line.unitDTO, line.consultUnitDTO))
  const price = round(taxPrice / (1 + tax))
  Object.assign(line, { tax, taxPrice, price })
}

const plansOf = ({ header }: Bill): OrderPlans<Line> => ({
  shopId: header.shopDTO?.id,
  businessDate: header.businessDate,
  billType: BILL_TYPE,
  resource,
  body: { supplier: header.supplierDTO?.id },
  houseOf,
  cell: amountCell,
  prepareLine: priceAsUsual,
  settle: (line) => orderMoney.followAmount(line),
})

/** Finds the warehouses that can be ordered for. */
const findHouses = (searchText: string | null, shopId?: string): Promise<House[]> =>
  $qyHttp
    .requestPost<{ shops?: House[] }>({
      url: userUrl('/houses', shopId),
      data: { searchText, disableFlag: 0 },
      reads: true,
    })
    .then(({ shops }) => shops ?? [])

/** Lets the user add goods, by hand or from saved plans. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const plans = plansOf(bill)
  const mayImport = can('importCommonGoods')
  const shopId = bill.header.shopDTO?.id

  await addByHouse(bill, {
    title: '编辑采购订货单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: { title: '仓库检索', find: (keyword) => findHouses(keyword, shopId) },
    findOwn: () => findEntries<House>('shops', userUrl('/houses', shopId), { keyword: null }),
    noHouse: `该${shopWord()}没有仓库，不能新增!`,
    picker: (house) => goodsOf(bill.header, house),
    offersMore: mayImport ? () => offersPlanLines(plans, bill.lines) : undefined,
    actions: mayImport ? [{ text: '导入常订品项', run: (lines) => importPlanLines(lines, plans) }] : [],
  })
}

import { refuseWhileOpen, runSteps } from '@/bill-common/actions'
import { nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { findHouses, findPickedOrderUnits } from '@/bill-common/j4/lookups'
import { addByHouse } from '@/bill-common/line-list/fillHouse'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import type { House } from '@/bill-common/lines'
import { importPlanLines } from '@/bill-common/order-plans/importPlanLines'
import { offersPlanLines, type OrderPlans } from '@/bill-common/order-plans/orderPlans'
import { round } from '@/bill-common/round'
import { setDateTime } from '@/core/pure/dates'
import { userUrl } from '@/server'
import * as figures from './figures'
import { lineCell, seesSpec } from './lineRules'
import { BILL_TYPE, can, houseOf, shopLabel, type Bill, type Header, type Line } from './record'

const resource = 'stockApplyDetails'

function goodsOf({ shopDTO, businessDate }: Header, house: House): PickerDefinition<Line> {
  const shopId = shopDTO?.id
  return j4Picker<Line>({
    amount: 'busUnitAmount',
    money: figures,
    classesOf: shopId,
    url: userUrl(`/${resource}`, shopId),
    rowsKey: 'stockApplyBillDetails',
    body: {
      inId: house.id,
      orgId: shopId,
      type: 0,
      unitLimit: true,
      shopId,
      workDate: setDateTime(businessDate),
    },
    classField: 'goodsSmallTypeId',
    findUnits: (row) => findPickedOrderUnits(row, shopId),
    hidesSpec: !seesSpec(),
    tellsDeleted: true,
    handBack: (line) =>
      figures.showFigures(nameAssistUnit({ ...line, houseDTO: line.houseDTO ?? { ...house } })),
  })
}

const plansOf = (bill: Bill): OrderPlans<Line> => ({
  shopId: bill.header.shopDTO?.id,
  businessDate: bill.header.businessDate,
  billType: BILL_TYPE,
  resource,
  houseOf,
  cell: lineCell(bill),
  prepareLine: (line) =>
    void Object.assign(line, {
      checked: Boolean(line.must),
      consultPrice: round(line.consultPrice),
      consultTaxPrice: round(line.consultTaxPrice),
    }),
  settle: figures.followAmount,
})

/** Lets the user add goods, by hand or from saved plans. */
export async function addLines(bill: Bill): Promise<void> {
  const missing = refuseWhileOpen<Header>([
    { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!', toast: 'fail' },
    { applies: ({ shopDTO }) => !shopDTO?.id, message: `请先选择${shopLabel()}!`, toast: 'fail' },
  ])
  await runSteps(bill, [missing])
  const plans = plansOf(bill)
  const mayImport = can('importCommonGoods')

  await addByHouse(bill, {
    title: '编辑申请单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: { title: '仓库检索', find: (keyword) => findHouses(keyword, bill.header.shopDTO?.id) },
    picker: (house) => goodsOf(bill.header, house),
    staysOpen: true,
    offersMore: mayImport ? () => offersPlanLines(plans, bill.lines) : undefined,
    actions: mayImport ? [{ text: '导入常订品项', run: (lines) => importPlanLines(lines, plans) }] : [],
  })
}

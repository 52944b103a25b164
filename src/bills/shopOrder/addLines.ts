import { setDateTime } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { refuseWhileOpen, runSteps, type Step } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker, tellDeleted } from '@/bill-common/j4/lines/j4Picker'
import { findHouses } from '@/bill-common/j4/lookups'
import { addByHouse } from '@/bill-common/line-list/fillHouse'
import { removeLine, type House } from '@/bill-common/lines'
import { importPlanLines } from '@/bill-common/order-plans/importPlanLines'
import type { OrderPlans } from '@/bill-common/order-plans/orderPlans'
import { round } from '@/bill-common/round'
import { callApi, userUrl } from '@/server'
import { Stopped } from '@/ui/messages'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { attachedTo, followMain, isAttached } from './attachedGoods'
import { amount, followAmount, hasAmount, pickedMoney } from './figures'
import { refuseAmount, wrongPick } from './limits'
import { lineCell } from './lineRules'
import { BILL_TYPE, can, houseOf, type Bill, type Header, type Line } from './record'
import { findOwnHouses } from './requests'

const resource = 'shoporderdetails'

/** Checks the header before goods are picked. On a new order, the first message appears at the top of the screen. */
export const checkHeader: Step<Bill> = (bill, run) =>
  refuseWhileOpen<Header>([
    {
      applies: ({ businessDate }) => !businessDate,
      message: '请先选择业务日期!',
      toast: bill.id ? 'fail' : 'top',
    },
    { applies: ({ id, shopDTO }) => !id && !shopDTO?.id, message: '请先选择门店!' },
    {
      applies: ({ orderGoodsPlanDTO }) => !orderGoodsPlanDTO?.id,
      message: '请先选择订货方案!',
      toast: 'fail',
    },
    { applies: ({ arriveDate }) => !arriveDate, message: '请先选择到货日期!', toast: 'fail' },
  ])(bill, run)

/** Updates the attached goods of a picked row. */
function followRow(lines: Line[], row: Line): void {
  const main = lines.find(({ uuid }) => uuid === row.uuid)
  if (main && main.changeType !== 'del') return followMain(lines, main)
  for (const line of attachedTo(row, lines)) removeLine(lines, line)
}

function goodsOf({ header }: Bill, house: House): PickerDefinition<Line> {
  const shopId = header.shopDTO?.id
  return j4Picker<Line>({
    amount,
    money: pickedMoney,
    classesOf: shopId,
    url: userUrl(`/${resource}`, shopId),
    rowsKey: 'shopOrderBillDetails',
    body: {
      expressFlag: header.urgentFlag ? 1 : 0,
      inId: house.id,
      orgId: shopId,
      orderPlanId: header.orderGoodsPlanDTO?.id,
      workDate: setDateTime(header.businessDate),
      isFlag: true,
    },
    classField: 'goodsSmallTypeId',
    fixedUnits: true,
    previews: true,
    revives: true,
    hidesSpec: !can('goodsSize'),
    freshFields: ['must', 'maxOrder', 'minOrder', 'rounding'],
    isNeeded: ({ must }) => Boolean(must),
    isSame: (line) => !isAttached(line),
    notes: (row) =>
      hasAmount(row) && can('showReferenceMoney')
        ? [`单价：${row.consultPrice ?? 0}`, `金额：${row.consultMoney ?? 0}`]
        : [],
    prepareRow(row) {
      followAmount(row)
      return { ...row, houseDTO: { ...house } }
    },
    async leave(row) {
      refuseAmount(wrongPick(row), new Stopped())
      await $qyJ4Calculation.checkAddAssistAmount(row, amount)
    },
    settle: (row) => row.must || tellDeleted(row, amount),
    changeOthers: followRow,
    handBack: nameAssistUnit,
  })
}

const plansOf = (bill: Bill): OrderPlans<Line> => {
  const { shopDTO, businessDate, urgentFlag, orderGoodsPlanDTO } = bill.header
  return {
    shopId: shopDTO?.id,
    businessDate,
    billType: BILL_TYPE,
    resource,
    body: { expressFlag: Boolean(urgentFlag), orderPlanId: orderGoodsPlanDTO?.id, supplier: null },
    houseOf,
    cell: lineCell(bill, { isOffered: true }),
    oneLineEach: true,
    takesImport: (line) => !isAttached(line),
    numbersAssist: true,
    findSuppliers: store.systemParams.sysOrderSupplierFilter
      ? (keyword, paging) =>
          callApi<{ suppliers?: Named[] }>('j4common.getOftenEmpShopSupplierList', {
            data: { keyword, ...paging },
          }).then(({ suppliers }) => suppliers ?? [])
      : undefined,
    prepareLine: (line) =>
      void Object.assign(line, {
        checked: Boolean(line.must),
        consultPrice: round(line.consultPrice),
        consultTaxPrice: round(line.consultTaxPrice),
      }),
    settle: followAmount,
  }
}

/** Lets the user order goods, by hand or from saved plans, warehouse by warehouse. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const shopId = bill.header.shopDTO?.id
  const plans = plansOf(bill)

  await addByHouse(bill, {
    title: '编辑订货单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: { title: '仓库检索', find: (keyword) => findHouses(keyword, shopId) },
    findOwn: () => findOwnHouses(shopId),
    picker: (house) => goodsOf(bill, house),
    staysOpen: true,
    offersMore: () => Promise.resolve(inEdition('ED_LARCH')),
    actions: can('importCommonGoods')
      ? [{ text: '导入常订品项', run: (lines) => importPlanLines(lines, plans) }]
      : [],
  })
}

import { clearAfter, reload, runSteps, sayAnswer, send } from '@/bill-common/actions'
import { areDatesDays, inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { urgentRow } from '@/bill-common/j4/orders/urgentRow'
import { approvalHeaderRows } from '@/bill-common/j4/approval'
import { liveLines } from '@/bill-common/lines'
import { pickDate } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { dayOrTimeText, makerRowsWith, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { lookupRow, show, type Row, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { $qyToast, runAction, showConfirm } from '@/ui/messages'
import { removeWithAttached } from './attachedGoods'
import { arrivalLabel, can, dateLabel, hasSupplements, isOn, type Bill, type Header } from './record'
import {
  findArrival,
  findLost,
  findOrderPlans,
  findOrderShops,
  findOrderTypes,
  findUsualPlan,
  isDateValid,
} from './requests'

/** Takes the arrival date from the ordering plan. Drops an answer that is late, after plan or date have changed. */
async function followPlan(header: Header): Promise<void> {
  const asked = { ...header }
  if (!asked.orderGoodsPlanDTO?.id) return
  const arriveDate = await findArrival(asked)
  const isLate =
    header.orderGoodsPlanDTO?.id !== asked.orderGoodsPlanDTO.id || header.businessDate !== asked.businessDate
  if (isLate) return
  header.arriveDate = arriveDate
  void $qyToast.top('到货日期已按订货方案中设置的到货间隔日期重置到货日期默认值')
}

/** Presets the plan by which the store is supplied. */
export async function presetPlan(header: Header): Promise<void> {
  const shopId = header.shopDTO?.id
  if (!shopId) return
  const plan = await findUsualPlan(shopId)
  if (header.shopDTO?.id === shopId) header.orderGoodsPlanDTO = plan ?? {}
}

const pickOrderDate = async (start: unknown): Promise<number> => {
  const date = await pickDate({ start: start as number, type: areDatesDays() ? 'date' : 'datetime' })
  return date.getTime()
}

/** Changes the business date, and deletes only the goods that can't be ordered on the new date. */
async function changeBusinessDate(bill: Bill): Promise<void> {
  const date = await pickOrderDate(bill.header.businessDate)
  if (!(await whileOnTop(isDateValid(bill, date)))) {
    await showConfirm({ message: '确定要更改业务日期吗?新业务日期不能订货的明细将会被删除!' })
    const lost = await whileOnTop(findLost(bill, date))
    for (const line of liveLines(bill.lines)) {
      if (lost.includes(line.goodsDTO?.id)) removeWithAttached(bill.lines, line)
    }
  }
  bill.header.businessDate = date
  await followPlan(bill.header)
}

function businessDateRow(bill: Bill): ShowRow<Header> {
  return {
    ...show<Header>(dateLabel(), ({ businessDate }) => dayOrTimeText(businessDate)),
    field: 'businessDate',
    alwaysOn: true,
    isPlain: () => !bill.isEditable('header'),
    tap() {
      if (!can('modifyBusinessDate')) refuse('当前没有修改业务日期权限!')
      if (bill.isEditable('header')) return changeBusinessDate(bill)
    },
  }
}

/** The arrival date of an audited order stays open to the stores of one customer, until the centre dispatches it. */
const canMoveArrival = ({ billState, assignState }: Header) =>
  billState === 1 && assignState === 0 && inEdition('ED_BIRCH') && can('updateArriveDate')

async function changeArrival(bill: Bill): Promise<void> {
  const arriveDate = await pickOrderDate(bill.header.arriveDate)
  if (bill.isEditable('header')) {
    bill.header.arriveDate = arriveDate
    return
  }
  const order = send((id) =>
    callApi('shopOrderBill.updateArriveDate', id, { data: { billId: bill.header.id, arriveDate } }),
  )
  await runSteps(bill, [order, reload, sayAnswer])
}

function arrivalRow(bill: Bill): ShowRow<Header> {
  const canChange = (header: Header) => bill.isEditable('header') || canMoveArrival(header)
  return {
    ...show<Header>(arrivalLabel(), ({ arriveDate }) => dayOrTimeText(arriveDate)),
    field: 'arriveDate',
    alwaysOn: true,
    isPlain: (header) => !canChange(header),
    tap: (header) => (canChange(header) ? changeArrival(bill) : undefined),
  }
}

const switches = (bill: Bill): Row<Header>[] => [
  urgentRow<Header>({ bill, field: 'urgentFlag', disabled: () => !can('urgentOrder') }),
  {
    kind: 'switch',
    label: '补单标识',
    field: 'openSupplement',
    values: ['0', '1'],
    shown: hasSupplements,
  },
  {
    kind: 'switch',
    label: '本次订货启用附属关系',
    field: 'attachFlag',
    values: ['1', '0'],
    shown: () => can('attachFlag') && isOn('sysOrderGoodsAttachPlan'),
  },
]

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '门店',
        field: 'shopDTO',
        title: '请选择门店',
        find: findOrderShops,
        before: clearAfter(bill, 'shopDTO', '更换门店会清空品项和订货方案,是否继续?'),
        after(header) {
          header.orderGoodsPlanDTO = {}
          void runAction(async () => {
            await presetPlan(header)
            await followPlan(header)
          })
        },
      }),
      businessDateRow(bill),
      arrivalRow(bill),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findOrderTypes,
      }),
      lookupRow<Header, Named>({
        label: '订货方案',
        field: 'orderGoodsPlanDTO',
        title: '订货方案检索',
        refusal: ({ shopDTO }) => !shopDTO?.id && refuse('请先选择门店!'),
        find: (keyword, { shopDTO }) => findOrderPlans(keyword, shopDTO?.id),
        before: clearAfter(bill, 'orderGoodsPlanDTO', '更换订货方案会清空品项,是否继续?'),
        after: (header) => void runAction(() => followPlan(header)),
      }),
      ...switches(bill),
    ],
  },
  {
    name: '更多',
    rows: [...makerRowsWith(dayOrTimeText), manualCodeRow, memoRow, ...approvalHeaderRows(bill)],
  },
]

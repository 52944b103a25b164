import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import {
  amountRows,
  supplierRows,
  type DispatchLine,
  type SecondAmount,
} from '@/bill-common/dispatch/dispatchLine'
import { choiceRow } from '@/bill-common/bill-list/filterRows'
import { entryRow, type J4Form } from '@/bill-common/j4/j4List'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { rightsOf } from '@/bill-common/rightsOf'
import type { ShowRow } from '@/ui/rows/rows'
import { callApi } from '@/server'

/** The order of one store for the goods. */
export interface OrderSendLine extends DispatchLine {
  shopDTO?: (Named & { code?: string }) | null
  sysBillCode?: string
  expressFlag?: string
  houseDTO?: Named | null
  /** 1: the supplier can't be changed. */
  count?: number
  theorykAmount?: number
  hasAssistUnit?: boolean
  assistUnitRatio?: number
  assistUnitWaitAmount?: number
  kcAmount?: number
  openSupplement?: string
  goodsMemo?: string
  /** The id of the store's line in the dispatch plan. */
  sendGoodPlanDetailId?: string
}

export const secondAmount: SecondAmount<OrderSendLine> = {
  field: 'assistUnitWaitAmount',
  rulesOf: (line) => line,
}

const orders = rightsOf('shopOrderBill')
const showsSupplement = () => orders.can('openSupplement') && orders.isOn('sysOrderBillSupplement')

interface CellRules {
  /** "0": from the centre's stock; "2": from the supplier; "3": through the centre. */
  sendProp: unknown
  choosesSupplier: (line: OrderSendLine) => boolean
  chooseSupplier: (line: OrderSendLine) => unknown
  keep: (line: OrderSendLine) => void
}

export const orderCell = (rules: CellRules): CellDefinition<OrderSendLine> => ({
  isBare: true,
  rows: [
    { label: '门店编号：', shown: () => inEdition('ED_BIRCH'), text: ({ shopDTO }) => shopDTO?.code },
    { label: '门店：', text: ({ shopDTO }) => shopDTO?.name },
    { label: '单号：', text: ({ sysBillCode }) => sysBillCode },
    { label: '加急：', text: ({ expressFlag }) => (expressFlag === '1' ? '加急' : '不加急') },
    { label: '仓库：', shown: () => !inEdition('ED_BIRCH'), text: ({ houseDTO }) => houseDTO?.name },
    ...supplierRows(rules.choosesSupplier, rules.chooseSupplier),
    {
      label: '理论补货数：',
      shown: () => inEdition('ED_BIRCH'),
      text: ({ theorykAmount }) => theorykAmount ?? 0,
    },
    { label: '订货数量：', text: ({ busUnitAmount, unitDTO }) => `${busUnitAmount} ${unitDTO?.name ?? ''}` },
    ...amountRows(secondAmount, '订货辅助数量：'),
    {
      label: '补单状态：',
      shown: showsSupplement,
      text: ({ openSupplement }) => (openSupplement === '1' ? '补单' : '非补单'),
    },
    {
      label: '品项备注：',
      shown: () => rules.sendProp === '0' || rules.sendProp === '2',
      text: ({ goodsMemo }) => goodsMemo,
    },
  ],
  leave: (line, _field, before) => before && rules.keep(line),
})

export const filterRows: ShowRow<J4Form>[] = [
  choiceRow<J4Form>({
    label: '是否加急',
    field: 'expressFlag',
    title: '是否加急',
    choices: () => [
      { id: '0', name: '不加急' },
      { id: '1', name: '加急' },
    ],
  }),
  entryRow('门店', 'shopId', '门店检索', {
    find: (keyword, _form, paging) =>
      callApi<{ shops?: Named[] }>('j4shop.getShopListHowever', { data: { keyword, ...paging } }).then(
        ({ shops = [] }) => shops,
      ),
    after: (form) => (form.houseId = undefined),
  }),
  entryRow('门店仓库', 'houseId', '门店仓库检索', {
    find: (keyword, { shopId }, paging) =>
      callApi<{ shops?: Named[] }>('j4house.listAllOrByIdForShop', {
        data: { paged: true, keyword, pid: shopId?.id ?? '', ...paging },
      }).then(({ shops = [] }) => shops),
  }),
  entryRow('供货商', 'supplierId', '供货商检索', {
    find: (keyword, _form, paging) =>
      callApi<{ suppliers?: Named[] }>('j4suppliers.getListByKeyword', {
        data: { paged: true, keyword, ...paging },
      }).then(({ suppliers = [] }) => suppliers),
  }),
  choiceRow<J4Form>({
    label: '是否补单',
    field: 'openSupplement',
    title: '补单状态',
    shown: showsSupplement,
    choices: () => [
      { id: '0', name: '非补单' },
      { id: '1', name: '补单' },
    ],
  }),
]

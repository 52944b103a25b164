import { orderFilterEndDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import { findEntries } from '@/bill-common/findEntries'
import {
  approvalBody,
  approvalOf,
  approvalRows,
  auditTab,
  dateRange,
  idOf,
  recheckTab,
  shopRow,
  type ApprovalFilter,
  type TodoPreset,
} from '@/bill-common/j4/j4List'
import { choiceRow, goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import type { Named } from '@/bill-common/family'
import type { Choice } from '@/bill-common/popups/choices'
import { lookupRow, type LookupRow, type Row } from '@/bill-common/rows/rows'
import { $qyHttp, shopUrl, userUrl } from '@/server'
import { auditTicked, evaluateTicked } from './batch'
import { stockIn } from './family'
import { autoTypes, dateLabel, inEdition, issueStates, type StockInHeader } from './record'
import { findPurchasers } from './requests'

/** A card of the list: the header with sums of its lines. */
export interface ListedStockIn extends StockInHeader {
  id: string
  checked?: boolean
  money?: number
  taxMoney?: number
  detailCount?: number
  sumAmount?: number
  houseName?: string
  /** What was delivered is not what was ordered. */
  difference?: boolean
}

interface Filter extends ApprovalFilter {
  beginDate?: string
  endDate?: string
  arriveDateStart?: string
  arriveDateEnd?: string
  supplier?: Named
  shop?: Named
  house?: Named
  goods?: Named
  linkState?: Choice
  businessType?: Named
  receiveState?: Choice
  autoType?: Choice
  overTime?: Choice
  purchaser?: Named
  billNo?: string
}

const lookup = (row: Omit<LookupRow<Filter, Named>, 'placeholder'>) =>
  lookupRow({ placeholder: '请选择', ...row })

/** Some ways of making a bill exist in one customer's edition only. */
function offeredAutoTypes(): Choice[] {
  const codes = [
    0,
    1,
    6,
    7,
    10,
    ...(inEdition('ED_NUTMEG') ? [21] : []),
    ...(inEdition('ED_DAPHNE') ? [22] : []),
    25,
  ]
  return codes.map((code) => ({ id: String(code), name: autoTypes[code] }))
}

const isIssueShown = () => Boolean(store.systemParams.sysStockInShowReceiveState)

const rows = (): Row<Filter>[] => [
  { kind: 'show', label: dateLabel() },
  ...dateRange<Filter>('beginDate', 'endDate'),
  { kind: 'show', label: '到货日期' },
  ...dateRange<Filter>('arriveDateStart', 'arriveDateEnd'),
  lookup({
    label: '供货商',
    field: 'supplier',
    title: '供货商检索',
    paged: true,
    find: (keyword, _form, paging) => findEntries('suppliers', userUrl('/suppliers'), { ...paging, keyword }),
  }),
  shopRow<Filter>('入库机构', 'shop', '机构检索'),
  lookup({
    label: '仓库',
    field: 'house',
    title: '仓库检索',
    refusal: ({ shop }) => !shop?.id && '请选择入库机构！',
    find: (keyword, { shop }, paging) =>
      findEntries('shops', userUrl('/houses', shop?.id), { ...paging, keyword }),
  }),
  goodsRow,
  ...approvalRows<Filter>('shopStockInBill.sysEnableApproval'),
  choiceRow({
    label: '单据类型状态',
    field: 'linkState',
    title: '单据类型状态',
    choices: () => [
      { id: '0', name: '未关联' },
      { id: '1', name: '已关联' },
    ],
  }),
  lookup({
    label: '单据类型',
    field: 'businessType',
    title: '单据类型检索',
    clearable: true,
    find: (keyword, _form, paging) =>
      findEntries('businessTypes', userUrl('/businessTypes'), {
        ...paging,
        m: 'list4ShopStockInBillQuery',
        keyword,
      }),
  }),
  choiceRow({
    label: '领用状态',
    field: 'receiveState',
    title: '领用状态检索',
    shown: isIssueShown,
    searches: true,
    choices: () => issueStates.map((name, code) => ({ id: String(code), name })),
  }),
  choiceRow({ label: '生成方式', field: 'autoType', title: '生成方式检索', choices: offeredAutoTypes }),
  choiceRow({
    label: '超时入库',
    field: 'overTime',
    title: '超时入库',
    choices: () => [
      { id: '0', name: '否' },
      { id: '1', name: '是' },
    ],
  }),
  lookup({
    label: '采购人',
    field: 'purchaser',
    title: '采购人检索',
    clearable: true,
    find: (keyword) => findPurchasers(keyword),
  }),
  numberRow,
]

const defaultDates = () => ({ beginDate: orderFilterStartDate(), endDate: orderFilterEndDate() })

const defaultArrival = () => ({
  arriveDateStart: orderFilterStartDate(),
  arriveDateEnd: orderFilterEndDate(),
})

const datesBody = ({ beginDate, endDate, arriveDateStart, arriveDateEnd }: Filter) => ({
  businessDateStart: beginDate,
  businessDateEnd: endDate,
  arriveDateStart,
  arriveDateEnd,
})

export const stockInList = (): BillListDefinition<ListedStockIn, Filter> => ({
  family: stockIn,
  tabs: [auditTab, recheckTab],
  paged: true,
  find: (data) =>
    $qyHttp
      .requestPost<{ storeBills: ListedStockIn[] }>({
        url: shopUrl(`/stockinbills/users/${store.loginer.loginerId}`),
        data,
      })
      .then(({ storeBills }) => storeBills),
  unfiltered: () => ({ ...datesBody({ ...defaultDates(), ...defaultArrival() }), progress: null }),
  batch: [auditTicked, evaluateTicked],

  applyPreset(preset: TodoPreset, { choices, confirm }) {
    if (!preset.initFilter) return
    choices[0] = preset.billState ?? null
    confirm(approvalOf(preset))
  },

  filter: {
    rows: rows(),
    dropsUnconfirmed: true,
    // The arrival dates and the link state stay as they were chosen.
    reset: ({ arriveDateStart, arriveDateEnd }) => ({
      ...defaultDates(),
      ...(!arriveDateStart && !arriveDateEnd && defaultArrival()),
      supplier: undefined,
      shop: undefined,
      house: undefined,
      goods: undefined,
      viewState: undefined,
      roles: undefined,
      progress: undefined,
      businessType: undefined,
      receiveState: undefined,
      autoType: undefined,
      overTime: undefined,
      purchaser: undefined,
      billNo: '',
    }),
    body: (form) => ({
      ...datesBody(form),
      ...approvalBody(form),
      sysBillCode: form.billNo || null,
      shopId: idOf(form.shop),
      supplierId: idOf(form.supplier),
      houseId: idOf(form.house),
      goodsId: idOf(form.goods),
      businessType: idOf(form.businessType),
      receiveState: idOf(form.receiveState),
      autoType: idOf(form.autoType),
      selBillType: idOf(form.linkState),
      overTime: idOf(form.overTime),
      stockEmpId: idOf(form.purchaser),
    }),
  },
})

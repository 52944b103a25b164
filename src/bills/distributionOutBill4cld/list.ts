import { goodsRowWith, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BatchAction, BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import {
  auditTab,
  centreRow,
  cloudList,
  dateRefusal,
  dateRows,
  emptyFilter,
  filterBody,
  openPeriod,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { chooseOne } from '@/ui/popups/choices'
import { lookupRow, type LookupRow } from '@/ui/rows/rows'
import { callApi, userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { orderFrontFunc } from '@/bill-common/orderActions'
import { auditQuestion, sortingStates } from './actions'
import { distributionOutBill4cld, type Header } from './family'
import { chooseReset, unscannedRule } from './params'

interface Answer {
  message?: string
}

async function prepareAudit() {
  const reset = await chooseReset()
  const rule = unscannedRule()
  const choice = rule === '0' ? await chooseUnscanned(rule) : undefined
  return (ids: string[]): Promise<Answer> =>
    reset === undefined
      ? callApi('distributionOutBill4cld.checkMulity', choice, { data: { ...ids } })
      : callApi('distributionOutBill4cld.checkMulityByBusinessDate', reset, choice, { data: { ...ids } })
}

const sortAll: BatchAction<Listed<Header>> = {
  text: '批量分拣',
  right: 'sorting',
  async run({ ticked, lookAgain, reload }) {
    const billIds = ticked().map(({ id }) => id)
    await orderFrontFunc('sortingMulity', billIds)
    const { id: sortingState } = await chooseOne(sortingStates)
    await lookAgain()
    const { message } = await callApi<Answer>('distributionOutBill4cld.sortingMulity', {
      data: { sortingState, billIds },
    })
    await reload()
    await $qyToast.success(message)
  },
}

interface Filter extends CloudFilter {
  outHouse?: Named
  shop?: Named
  house?: Named
  billType?: Named
}

interface Lookup extends Pick<LookupRow<Filter, Named>, 'label' | 'field' | 'refusal' | 'clearable'> {
  url: (form: Filter) => string
  /** The field of the answer that has the entries; "shops" by default. */
  key?: string
  m?: string
}

const lookup = ({ url, key = 'shops', m, ...row }: Lookup) =>
  lookupRow<Filter, Named>({
    ...row,
    title: `${row.label}检索`,
    placeholder: '请选择',
    find: (keyword, form) => findEntries<Named>(key, url(form), { ...(m && { m }), keyword }),
  })

export const listDefinition: BillListDefinition<Listed<Header>, Filter> = {
  ...cloudList(distributionOutBill4cld),
  unfiltered: openPeriod,
  tabs: [auditTab, { type: 'sortingStateCld', initial: null, body: ({ id }) => ({ sortingState: id }) }],
  batch: [
    auditTicked(distributionOutBill4cld, {
      question: auditQuestion,
      prepare: prepareAudit,
      keepsTicks: true,
    }),
    sortAll,
  ],
  filter: {
    rows: [
      ...dateRows,
      centreRow(),
      lookup({
        label: '中心仓库',
        field: 'outHouse',
        url: ({ rdc }) => userUrl('/outHouse', rdc?.id),
        refusal: ({ rdc }) => !rdc?.id && '请先选择配送中心',
      }),
      lookup({ label: '门店', field: 'shop', url: () => userUrl('/shops'), m: 'list4ShopOrderBill' }),
      lookup({
        label: '仓库',
        field: 'house',
        url: ({ shop }) => userUrl('/houses', shop?.id),
        refusal: ({ shop }) => !shop?.id && '请先选择门店!',
      }),
      goodsRowWith({ m: 'list4ShopOrderBill' }),
      lookup({
        label: '单据类型',
        field: 'billType',
        url: () => userUrl('/businessTypes'),
        key: 'businessTypes',
        m: 'list4DistributionOutListBill',
        clearable: true,
      }),
      numberRow,
    ],
    reset: () => ({
      ...emptyFilter(),
      outHouse: undefined,
      shop: undefined,
      house: undefined,
      billType: undefined,
    }),
    refusal: dateRefusal,
    body: (form) => ({
      ...filterBody(form),
      outHouseId: form.outHouse?.id,
      inShopId: form.shop?.id,
      houseId: form.house?.id,
      // null after the user has cleared the type, undefined if he never chose one.
      businessType: form.billType && (form.billType.id ?? null),
    }),
  },
}

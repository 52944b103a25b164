import { goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import {
  centreRow,
  cloudList,
  dateRefusal,
  dateRows,
  emptyFilter,
  filterBody,
  houseRow,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import { findHouses } from '@/bill-common/cloud/cloudLookups'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/ui/rows/rows'
import { $qyHttp, callApi, userUrl } from '@/server'
import { unifyReturnBill4cld, type Header } from './family'

interface Filter extends CloudFilter {
  inHouse?: Named
  shop?: Named
  outHouse?: Named
}

const findShops = (keyword: string | null) =>
  $qyHttp
    .requestGet<{ shops?: Named[] }>({ url: userUrl('/shops'), data: { m: 'list4ShopOrderBill', keyword } })
    .then(({ shops = [] }) => shops)

export const listDefinition: BillListDefinition<Listed<Header>, Filter> = {
  ...cloudList(unifyReturnBill4cld),
  tabs: [
    { type: 'checkStateCld', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'recheckState', initial: null, body: ({ id }) => ({ reCheckState: id }) },
  ],
  batch: [
    auditTicked(unifyReturnBill4cld, {
      question: '确定要审核已选择单据吗?',
      prepare: () => (ids) => callApi('unifyReturnBill4cld.checkMulity', undefined, { data: { ...ids } }),
      keepsTicks: true,
    }),
  ],
  applyPreset({ billState }, { choices }) {
    if (billState !== undefined) choices[0] = String(billState)
  },

  filter: {
    rows: [
      ...dateRows,
      centreRow((form) => Object.assign(form, { inHouse: undefined })),
      houseRow<Filter>('中心仓库', 'inHouse'),
      lookupRow({
        label: '退货门店',
        field: 'shop',
        title: '门店检索',
        placeholder: '请选择',
        find: findShops,
        after: (form) => (form.outHouse = undefined),
      }),
      lookupRow({
        label: '退货仓库',
        field: 'outHouse',
        title: '仓库检索',
        placeholder: '请选择',
        find: (keyword, { shop }) => findHouses(shop?.id)(keyword),
        refusal: ({ shop }) => !shop?.id && '请先选择门店',
      }),
      goodsRow,
      numberRow,
    ],
    reset: () => ({ ...emptyFilter(), inHouse: undefined, shop: undefined, outHouse: undefined }),
    refusal: dateRefusal,
    body: (form) => ({
      ...filterBody(form),
      inHouseId: form.inHouse?.id,
      shopId: form.shop?.id,
      outHouseId: form.outHouse?.id,
    }),
  },
}

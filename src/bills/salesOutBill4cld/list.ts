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
  openPeriod,
  sourceRow,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { salesOutBill4cld, type Header } from './family'
import { findCustomers } from './headerRows'

interface Filter extends CloudFilter {
  house?: Named
  customer?: Named
  /** The customer's organisation that receives the goods. */
  subCustomer?: Named
}

export const listDefinition: BillListDefinition<Listed<Header>, Filter> = {
  ...cloudList(salesOutBill4cld),
  unfiltered: openPeriod,
  tabs: [
    { type: 'checkStateCld', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'recheckState', initial: null, body: ({ id }) => ({ reCheckState: id }) },
  ],
  batch: [auditTicked(salesOutBill4cld, { keepsTicks: true })],
  filter: {
    rows: [
      ...dateRows,
      sourceRow,
      centreRow(),
      houseRow<Filter>('发货仓库', 'house', '请先选择配送中心!'),
      lookupRow<Filter, Named>({
        label: '客户(付款方集团)',
        field: 'customer',
        title: '客户检索',
        placeholder: '请选择',
        find: findCustomers,
      }),
      lookupRow<Filter, Named>({
        label: '收货客户(付款方机构)',
        field: 'subCustomer',
        title: '收货客户检索',
        placeholder: '请选择',
        find: (keyword) =>
          callApi<{ customerDataVO: Named[] }>('common.getSubCustomerListData', { data: { keyword } }).then(
            ({ customerDataVO }) => customerDataVO,
          ),
      }),
      goodsRow,
      numberRow,
    ],
    reset: () => ({
      ...emptyFilter(),
      source: undefined,
      house: undefined,
      customer: undefined,
      subCustomer: undefined,
    }),
    refusal: dateRefusal,
    body: (form, isAgain) => ({
      ...filterBody(form),
      // The first request sends an empty number as "", later ones as null.
      ...(!isAgain && { sysBillCode: form.billNo }),
      sourceId: form.source?.id,
      inShopId: form.customer?.id,
      subCustomerId: form.subCustomer?.id,
      outHouseId: form.house?.id,
    }),
  },
  applyPreset({ billState }, { choices }) {
    if (billState !== undefined) choices[0] = String(billState)
  },
}

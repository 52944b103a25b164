import { setDate } from '@/core/pure/dates'
import { callApi } from '@/server'
import { nameOf, unchosen } from './choices'
import { cloudClass, cloudItem, cloudSubclass } from './cloudRows'
import { defineReport } from './definition'
import { dateRange, from, lookup, sheetRow, until } from './filterRows'
import { cloudSource } from './sources'

const orderDate = { name: '报货日期', id: '1' }
const arrivalDate = { name: '到货日期', id: '2' }

const unaudited = { name: '未审核', id: '0' }
const billStates = [{ name: '全部', id: null }, unaudited, { name: '已审核', id: '1' }]

/** The goods that centres sorted for stores. */
export const centreSorting = defineReport({
  source: cloudSource('LSPS_100070'),
  pairs: {
    ...unchosen('rdcName', 'store', 'dlName', 'lbName', 'itemName', 'shopName', 'inStore'),
    dateType: orderDate,
    billState: unaudited,
  },
  values: () => ({ beginDate: setDate(), endDate: setDate() }),
  start: () => ({
    beginDate: from(setDate()),
    endDate: until(setDate()),
    dateTypeId: orderDate.id,
    billState: unaudited.id,
    agg: {
      inBusPlanAmount: 'sum',
      outBusPlanAmount: 'sum',
      outBusAmount: 'sum',
      standardWeight: 'sum',
      sellIncludeTaxMoney: 'sum',
      outAssistAmount: 'sum',
    },
  }),
  rows: [
    lookup<'rdcName' | 'store'>({
      label: '中心名称',
      pair: 'rdcName',
      title: '中心检索',
      find: (query) => callApi('reportForm.getRdcs', query),
      choosingResets: ['store'],
      clearingResets: ['store'],
    }),
    lookup<'rdcName' | 'store'>({
      label: '中心仓库',
      pair: 'store',
      title: '中心仓库检索',
      find: (query, { rdcName }) =>
        callApi('reportForm.getCommonFilter', 'allhouse', { ...query, pid: rdcName.id, organType: 'rdc' }),
    }),
    cloudClass,
    cloudSubclass,
    cloudItem,
    sheetRow('日期类型', 'dateType', [orderDate, arrivalDate]),
    dateRange({ begin: 'beginDate', end: 'endDate' }),
    lookup<'shopName' | 'inStore'>({
      label: '收货门店',
      pair: 'shopName',
      title: '门店检索',
      find: (query) => callApi('reportForm.getShop', query),
      choosingResets: ['inStore'],
      clearingResets: ['inStore'],
    }),
    lookup<'shopName' | 'inStore'>({
      label: '收货仓库',
      pair: 'inStore',
      title: '门店仓库检索',
      find: (query, { shopName }) =>
        callApi('reportForm.getCommonFilter', 'allhouse', { ...query, pid: shopName.id, organType: 'shop' }),
    }),
    sheetRow('单据状态', 'billState', billStates),
  ],
  body: (filter) => ({
    beginDate: from(filter.beginDate),
    endDate: until(filter.endDate),
    rdcName: nameOf(filter.rdcName),
    shopName: nameOf(filter.shopName),
    dlName: nameOf(filter.dlName),
    lbName: nameOf(filter.lbName),
    itemName: nameOf(filter.itemName),
    rdcId: filter.rdcName.id,
    storeId: filter.store.id,
    shopId: filter.shopName.id,
    inStoreId: filter.inStore.id,
    billState: filter.billState.id,
    dateTypeId: filter.dateType.id,
    agg: {},
  }),
})

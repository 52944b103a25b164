import { callApi } from '@/server'
import AmountRange from './AmountRange.vue'
import { nameOf, unchosen } from './choices'
import { cloudClass, cloudItem, cloudSubclass } from './cloudRows'
import { defineReport } from './definition'
import { dateRange, from, lookup, until } from './filterRows'
import { cloudSource } from './sources'

type Amount = string | number
const isEntered = (amount: Amount) => amount !== ''

/** Current stock in the centres' warehouses. */
export const centreBalance = defineReport({
  source: cloudSource('ZXKC_100010'),
  pairs: unchosen('shopName', 'store', 'dlName', 'lbName', 'itemName', 'ftName'),
  values: () => ({
    makeTimeOn: '',
    makeTimeOff: '',
    startAmount: '' as Amount,
    endAmount: '' as Amount,
    disableItem: false,
  }),
  keptOnReset: ['disableItem'],
  start: () => ({ agg: { jCCurrentAmount: 'sum', aJCCurrentAmount: 'sum' } }),
  rows: [
    lookup<'shopName' | 'store'>({
      label: '中心名称',
      pair: 'shopName',
      title: '中心检索',
      find: (query) => callApi('reportForm.getRdcs', query),
      choosingResets: ['store'],
      clearingResets: ['store'],
    }),
    lookup<'shopName' | 'store'>({
      label: '中心仓库',
      pair: 'store',
      title: '中心仓库检索',
      find: (query, { shopName }) =>
        callApi('reportForm.getCommonFilter', 'allhouse', { ...query, pid: shopName.id }),
    }),
    cloudClass,
    cloudSubclass,
    cloudItem,
    dateRange({ heading: '生产日期', begin: 'makeTimeOn', end: 'makeTimeOff', canBeEmpty: true }),
    {
      kind: 'own',
      label: '结存数量',
      component: AmountRange,
      bind: (filter) => ({
        title: '结存数量',
        least: filter.startAmount,
        most: filter.endAmount,
        'onUpdate:least': (amount: Amount) => (filter.startAmount = amount),
        'onUpdate:most': (amount: Amount) => (filter.endAmount = amount),
      }),
    },
    lookup({
      label: '财务分类',
      pair: 'ftName',
      title: '财务分类检索',
      find: (query) => callApi('reportForm.getCommonFilter', 'allfinacetype', query),
    }),
    { kind: 'switch', label: '不显示停用品项', field: 'disableItem' },
  ],
  keepsRefused: true,
  refusal({ startAmount, endAmount }) {
    if (!isEntered(startAmount) && !isEntered(endAmount)) return false
    if (!isEntered(startAmount)) return '请填写结存数量的最小数量'
    if (!isEntered(endAmount)) return '请填写结存数量的最大数量'
    return Number(startAmount) > Number(endAmount) && '结存数量的最小数量不能大于结存数量的最大数量'
  },
  body: (filter) => ({
    makeTimeOn: from(filter.makeTimeOn),
    makeTimeOff: until(filter.makeTimeOff),
    shopName: nameOf(filter.shopName),
    dlName: nameOf(filter.dlName),
    lbName: nameOf(filter.lbName),
    itemName: nameOf(filter.itemName),
    ftName: nameOf(filter.ftName),
    storeId: filter.store.id,
    startAmount: filter.startAmount,
    endAmount: filter.endAmount,
    disableItem: filter.disableItem ? '1' : '0',
    agg: {},
  }),
})

import { setDate } from '@/core/pure/dates'
import { callApi } from '@/server'
import { nothing, ownOrganisation, unchosen, userIsOf, type Chosen } from './choices'
import { defineReport } from './definition'
import {
  bigClass,
  dateRange,
  from,
  itemOfType,
  itemType,
  known,
  lookup,
  smallClass,
  storeOfShop,
  until,
} from './filterRows'
import { plainSource } from './sources'

const all: Chosen = { name: '全部', id: null }
const listed = (...names: string[]): Chosen[] => [
  { name: '不限', id: null },
  ...names.map((name) => ({ name, id: name })),
]
const distributTypes = listed('统配', '直通', '直送', '直配')
const assignStates = listed('未分派', '已分派', '不分派', '进行中')

export const dp080 = defineReport({
  source: plainSource('dp080'),
  frozenChoices: [
    { name: '品项名称', id: 'goodsName' },
    { name: '门店', id: 'shopName' },
    { name: '业务日期', id: 'workDate' },
  ],
  pairs: unchosen(
    'center',
    'centerStore',
    'supplier',
    'shop',
    'store',
    'bigClass',
    'smallClass',
    'itemType',
    'item',
    'storeBillType',
  ),
  values: () => ({
    beginDate: setDate(),
    endDate: setDate(),
    arriveBeginDate: '',
    arriveEndDate: '',
    distributType: all,
    assignFlagValue: all,
  }),
  refill: (confirmed) => (userIsOf('center') && confirmed.center ? { center: confirmed.center } : {}),
  start(filter) {
    filter.center = (userIsOf('center') && ownOrganisation()) || nothing
    return {
      sWorkDate: from(setDate()),
      eWorkDate: until(setDate()),
      centerId: filter.center.id,
      agg: { amount: 'sum' },
    }
  },
  rows: [
    dateRange({ heading: '业务日期', begin: 'beginDate', end: 'endDate' }),
    dateRange({ heading: '到货日期', begin: 'arriveBeginDate', end: 'arriveEndDate' }),
    lookup<'center' | 'centerStore'>({
      label: '中心',
      pair: 'center',
      title: '中心检索',
      find: (query) => callApi('reportForm.getRdcs', query),
      choosingResets: ['centerStore'],
      clearingResets: ['centerStore'],
    }),
    lookup<'center' | 'centerStore'>({
      label: '中心仓库',
      pair: 'centerStore',
      title: '中心仓库',
      find: (query, { center }) => callApi('reportForm.getUsingStore', { ...query, centerId: center.id }),
    }),
    lookup({
      label: '供货商',
      pair: 'supplier',
      title: '供货商检索',
      find: ({ keyword, ...paging }) =>
        callApi('reportForm.getSupplier', { searchText: keyword || null, ...paging }),
    }),
    lookup<'shop' | 'store'>({
      label: '门店',
      pair: 'shop',
      title: '门店检索',
      find: (query) => callApi('reportForm.getAuthShop', query),
      choosingResets: ['store'],
      clearingResets: ['store'],
    }),
    { ...storeOfShop, label: '门店仓库' },
    lookup({
      label: '配送属性',
      pair: 'distributType',
      title: '配送属性检索',
      find: known(distributTypes),
      mustStay: () => true,
    }),
    lookup({
      label: '分派状态',
      pair: 'assignFlagValue',
      title: '分派状态检索',
      find: known(assignStates),
      mustStay: () => true,
    }),
    bigClass,
    smallClass,
    itemType,
    itemOfType,
    lookup({
      label: '单据类型',
      pair: 'storeBillType',
      title: '单据类型检索',
      find: (query) => callApi('reportForm.getStoreBillType', query),
    }),
  ],
  body: (filter) => ({
    sWorkDate: from(filter.beginDate),
    eWorkDate: until(filter.endDate),
    sArriveDate: from(filter.arriveBeginDate),
    eArriveDate: until(filter.arriveEndDate),
    shopId: filter.shop.id,
    supplierId: filter.supplier.id,
    houseId: filter.store.id,
    centerId: filter.center.id,
    rdcHouseId: filter.centerStore.id,
    goodBigTypeId: filter.bigClass.id,
    goodSmallTypeId: filter.smallClass.id,
    goodStyleId: filter.itemType.id,
    goodsId: filter.item.id,
    assignFlagValue: filter.assignFlagValue.id,
    distributType: filter.distributType.id,
    storeBillTypeId: filter.storeBillType.id,
    agg: {},
  }),
})

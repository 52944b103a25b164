import { getCurrentMonthFirst, getCurrentMonthLast, setDate } from '@/core/pure/dates'
import { store as appStore } from '@/core/state/store'
import { callApi } from '@/server'
import { defaultShop, isChosen, itemOrShop, nothing, refillOwnShop, unchosen, type Chosen } from './choices'
import { defineReport } from './definition'
import {
  bigClass,
  dateRange,
  from,
  itemOfType,
  itemType,
  known,
  lookup,
  shopArea,
  shopOfArea,
  smallClass,
  storeOfType,
  storeType,
  until,
} from './filterRows'
import { plainSource } from './sources'

const states = [
  { name: '启用', id: '0' },
  { name: '停用', id: '1' },
]

/** Returns the state of warehouses and items that a system parameter presets: none, in use or out of use. */
function presetState(): Chosen {
  const preset = Number(appStore.systemParams.sysReportBaseDataDisableFlag) || 0
  const state = states[preset - 1]
  return state ? { name: state.name, id: preset - 1 } : nothing
}

const sums = {
  jyMoney: 'sum',
  qcAmount: 'sum',
  qcMoney: 'sum',
  inAmount: 'sum',
  inMoney: 'sum',
  notCheckInAmount: 'sum',
  outAmount: 'sum',
  outMoney: 'sum',
  notCheckOutAmount: 'sum',
  jyAmount: 'sum',
  notCheckJyAmount: 'sum',
}

export const kc011 = defineReport({
  source: plainSource('kc011'),
  frozenChoices: itemOrShop,
  pairs: unchosen(
    'shopArea',
    'shop',
    'storeType',
    'store',
    'bigClass',
    'smallClass',
    'itemType',
    'item',
    'goodsStore',
    'houseDisableFlag',
    'goodsDisableFlag',
  ),
  values: () => ({ beginDate: getCurrentMonthFirst(), endDate: getCurrentMonthLast() }),
  refill: refillOwnShop,
  async start(filter) {
    const shop = await defaultShop()
    const state = presetState()
    Object.assign(filter, { shop, houseDisableFlag: state, goodsDisableFlag: state })
    return {
      sWorkDate: from(getCurrentMonthFirst()),
      eWorkDate: until(setDate()),
      shopId: shop.id,
      goodsDisableFlag: state.id,
      houseDisableFlag: state.id,
      agg: sums,
    }
  },
  rows: [
    dateRange({ heading: '业务日期', begin: 'beginDate', end: 'endDate' }),
    shopArea,
    shopOfArea,
    storeType,
    storeOfType,
    bigClass,
    smallClass,
    itemType,
    itemOfType,
    lookup<'goodsStore' | 'item'>({
      label: '储藏方式',
      pair: 'goodsStore',
      title: '储藏方式检索',
      find: (query) => callApi('reportForm.getGoodsStoreWay', query),
      clearingResets: ['item'],
    }),
    lookup({
      label: '仓库状态',
      pair: 'houseDisableFlag',
      title: '仓库状态检索',
      find: known(states),
    }),
    lookup({
      label: '品项状态',
      pair: 'goodsDisableFlag',
      title: '品项状态检索',
      find: known(states),
    }),
  ],
  refusal: ({ shop }) => !isChosen(shop) && '请选择机构!',
  body: (filter) => ({
    sWorkDate: from(filter.beginDate),
    eWorkDate: until(filter.endDate),
    shopAreaId: filter.shopArea.id,
    shopId: filter.shop.id,
    houseTypeId: filter.storeType.id,
    houseId: filter.store.id,
    goodBigTypeId: filter.bigClass.id,
    goodSmallTypeId: filter.smallClass.id,
    goodStyleId: filter.itemType.id,
    goodsId: filter.item.id,
    goodStoreId: filter.goodsStore.id,
    houseDisableFlag: filter.houseDisableFlag.id,
    goodsDisableFlag: filter.goodsDisableFlag.id,
    agg: sums,
  }),
})

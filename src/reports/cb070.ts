import { getCurrentMonthFirst, getCurrentMonthLast, setDate } from '@/core/pure/dates'
import { defaultShop, refillOwnShop, unchosen } from './choices'
import { defineReport } from './definition'
import {
  bigClass,
  dateRange,
  from,
  item,
  shopArea,
  shopOfArea,
  smallClass,
  storeOfShop,
  until,
} from './filterRows'
import { plainSource } from './sources'

export const cb070 = defineReport({
  source: plainSource('cb070'),
  frozenChoices: [
    { name: '品项名称', id: 'goodName' },
    { name: '机构名称', id: 'shopName' },
  ],
  pairs: unchosen('shopArea', 'shop', 'store', 'bigClass', 'smallClass', 'item'),
  values: () => ({ beginDate: getCurrentMonthFirst(), endDate: getCurrentMonthLast() }),
  refill: refillOwnShop,
  async start(filter) {
    filter.shop = await defaultShop()
    return {
      sWorkDate: from(getCurrentMonthFirst()),
      eWorkDate: until(setDate()),
      shopId: filter.shop.id,
      agg: { amount: 'sum' },
    }
  },
  rows: [
    dateRange({ heading: '业务日期', begin: 'beginDate', end: 'endDate' }),
    shopArea,
    shopOfArea,
    storeOfShop,
    bigClass,
    smallClass,
    item,
  ],
  refusal: ({ shopArea, shop }) => !shopArea.id && !shop.id && '门店区域、机构至少填写其中一项!',
  body: (filter) => ({
    sWorkDate: from(filter.beginDate),
    eWorkDate: until(filter.endDate),
    shopAreaId: filter.shopArea.id,
    shopId: filter.shop.id,
    houseId: filter.store.id,
    goodBigTypeId: filter.bigClass.id,
    goodSmallTypeId: filter.smallClass.id,
    goodsId: filter.item.id,
    agg: {},
  }),
})

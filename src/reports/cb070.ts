import { getCurrentMonthFirst, getCurrentMonthLast, setDate } from '@/core/pure/dates'
import { defaultShop, isChosen, itemOrShop, refillOwnShop, unchosen } from './choices'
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
  frozenChoices: itemOrShop,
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
  refusal: ({ shopArea, shop }) =>
    !isChosen(shopArea) && !isChosen(shop) && '门店区域、机构至少填写其中一项!',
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

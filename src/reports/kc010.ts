import { isChosen, itemOrShop, nothing, ownOrganisation, refillOwnShop, unchosen } from './choices'
import { defineReport } from './definition'
import { bigClass, itemOfType, itemType, lookup, smallClass, storeOfType, storeType } from './filterRows'
import { plainSource } from './sources'
import { callApi } from '@/server'
import { Stopped } from '@/ui/messages'

const source = plainSource('kc010')

export const kc010 = defineReport({
  source: {
    ...source,
    // Without an organisation, the report would list the stock of all of them, which is too much.
    rows: (body, request) =>
      isChosen(request.filter.shop) ? source.rows(body, request) : Promise.reject(new Stopped()),
  },
  frozenChoices: itemOrShop,
  pairs: unchosen('shop', 'storeType', 'store', 'bigClass', 'smallClass', 'itemType', 'item'),
  values: () => ({ storeNO: '', stockMinAmount: 0, stockMaxAmount: 0 }),
  refill: refillOwnShop,
  start: (filter) => void (filter.shop = ownOrganisation() ?? nothing),
  rows: [
    lookup<'shop' | 'store'>({
      label: '机构名称',
      pair: 'shop',
      title: '机构名称检索',
      find: (query) => callApi('reportForm.getShop', { ...query, shoparea: null }),
      choosingResets: ['store'],
    }),
    storeType,
    storeOfType,
    { kind: 'text', label: '仓位编号', field: 'storeNO', placeholder: '请输入仓位编号' },
    bigClass,
    smallClass,
    itemType,
    itemOfType,
    { kind: 'show', label: '当前库存范围' },
    { kind: 'number', label: '库存下限', field: 'stockMinAmount' },
    { kind: 'number', label: '库存上限', field: 'stockMaxAmount' },
  ],
  refusal: ({ shop }) => !isChosen(shop) && '请选择机构!',
  body: (filter) => ({
    shopId: filter.shop.id,
    houseTypeId: filter.storeType.id,
    houseId: filter.store.id,
    positionCode: filter.storeNO,
    goodBigTypeId: filter.bigClass.id,
    goodSmallTypeId: filter.smallClass.id,
    goodStyleId: filter.itemType.id,
    goodsId: filter.item.id,
    // The server swaps these two fields.
    endAmount: Number(filter.stockMinAmount) || null,
    startAmount: Number(filter.stockMaxAmount) || null,
    agg: {},
  }),
})

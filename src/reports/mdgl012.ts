import { callApi, $qyHttp, userUrl } from '@/server'
import { isChosen, refillOwnShop, unchosen } from './choices'
import type { ReportRow } from './columns'
import { defineReport } from './definition'
import { goods, lookup } from './filterRows'
import { listedColumns } from './sources'

/** Prices by type of store; each type has its own columns. */
export const mdgl012 = defineReport({
  source: {
    columns: (_plan, { shopType, shop }) =>
      listedColumns({ schemeId: 'mdgl012', shopTypeId: shopType?.id, shop: shop?.id }),
    // The response's `data` is the list itself.
    rows: (body, { signal }) =>
      $qyHttp.requestReport<ReportRow[]>({ url: userUrl('/report/mdgl012'), data: body, signal }),
  },
  columnsByFilter: true,
  frozenColumn: 'goodsName',
  pairs: unchosen('shopType', 'shop', 'item'),
  keptOnReset: ['shopType'],
  refill: refillOwnShop,
  rows: [
    lookup<'shopType' | 'shop'>({
      label: '门店类型',
      pair: 'shopType',
      title: '门店类型检索',
      find: (query) =>
        callApi<{ shops?: object[] }>('j4common.getShopType', { data: query }).then(({ shops }) => shops),
      choosingResets: ['shop'],
    }),
    lookup<'shopType' | 'shop'>({
      label: '门店',
      pair: 'shop',
      title: '门店检索',
      find: (query, { shopType }) =>
        callApi<{ shops?: object[] }>('j4common.getShopByLoginId', {
          data: { ...query, shopType: shopType.id },
        }).then(({ shops }) => shops),
    }),
    goods,
  ],
  refusal: ({ shopType }) => !isChosen(shopType) && '请选择门店类型!',
  body: (filter) => ({
    shopId: filter.shop.id,
    goodsId: filter.item.id,
    shopTypeId: filter.shopType.id,
    agg: {},
  }),
})

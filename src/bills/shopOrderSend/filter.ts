import { choiceFilter } from '@/bill-common/dispatch/choices'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { entryRow, sentValue, tickRow, type J4Form } from '@/bill-common/j4/j4List'
import type { Choice } from '@/ui/popups/choices'
import { refuse } from '@/bill-common/refuse'
import type { ShowRow } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { callApi, userUrl } from '@/server'
import { can, isOn } from './summary'

/** The list's initial choice, even if the user may not choose it himself. */
export const uniform = { id: '0', name: '统配' }

/** How goods reach the stores: from the centre's stock, from the supplier, or from the supplier through the centre. */
const sendProps = [
  { ...uniform, right: 'uniformDistribution' },
  { id: '2', name: '直送', right: 'directSendDistribution' },
  { id: '3', name: '直通', right: 'straightSendDistribution' },
] as const

export const offeredProps = (): Named[] =>
  sendProps.filter(({ right }) => can(right)).map(({ id, name }) => ({ id, name }))

/** The kinds of date that the period can refer to. */
export const dateTypes = (): Choice[] => [
  { id: '1', name: inEdition('ED_BIRCH') ? '订货日期' : '业务日期' },
  { id: '0', name: '到货日期' },
  { id: '2', name: '审核日期' },
]

export const noHouses = [] as object as Choice

const stockChoices = [
  { id: '2', name: '全部' },
  { id: '0', name: '显示' },
  { id: '1', name: '不显示' },
]

const stockRow = (label: string, field: string, shown: (form: J4Form) => boolean) =>
  entryRow(label, field, label, { shown, placeholder: '全部', find: async () => stockChoices })

/** Finds the subclasses of the chosen classes of goods. */
const findKinds =
  (form: J4Form, key: string, path: string) =>
  (keyword: string | null, paging: object): Promise<Choice[]> =>
    findEntries(key, userUrl(path), {
      keyword,
      bigOrSmall: '2',
      goodsBigType: sentValue(form.goostypefa) ?? '',
      ...paging,
    })

/** Returns the filter page, with the filters that have no row in the list itself. Lookups depend on the given form. */
export function pageFilter(form: J4Form) {
  const isUniform = ({ sendProp }: J4Form) => sendProp?.id === '0'
  const showsStock = (record: J4Form) => isUniform(record) && isOn('shopOrderSend4Amount')
  const severalOf = (label: string, field: string, key: string, path: string) =>
    tickRow(label, field, { title: `${label}检索`, find: findKinds(form, key, path) })

  const houses = tickRow('发货仓库', 'centerHouseId', {
    title: '仓库检索',
    find: (keyword, paging) =>
      callApi<{ shops?: Choice[] }>('j4house.getHouseListForGoodsSend', {
        data: { sId: form.shopId?.id, keyword, ...paging },
      }).then(({ shops = [] }) => shops),
  })

  const rows: ShowRow<J4Form>[] = [
    entryRow('配送分类', 'distributionClassId', '配送分类检索', {
      find: (keyword, _form, paging) =>
        callApi<{ distributionClass?: Named[] }>('j4common.getDistributionClassByKeyword', {
          data: { keyword, ...paging },
        }).then(({ distributionClass = [] }) => distributionClass),
    }),
    {
      ...houses,
      tap: (record) => (record.shopId?.id ? houses.tap?.(record) : refuse('请先选择配送中心!', 'fail')),
    },
    entryRow('订货方案', 'orderPlanId', '订货方案检索', {
      shown: isUniform,
      find: (keyword, { shopId }, paging) =>
        callApi<{ orderGoodsPlans?: Named[] }>(
          'j4common.getOrderPlanList',
          String(shopId?.id || store.loginer.loginerShopId),
          { data: { keyword, ...paging } },
        ).then(({ orderGoodsPlans = [] }) => orderGoodsPlans),
    }),
    tickRow(
      '品项大类',
      'goostypefa',
      {
        title: '品项大类检索',
        find: (keyword, paging) =>
          findEntries('goodsTypes', userUrl('/goodTypes/report'), { keyword, bigOrSmall: '1', ...paging }),
      },
      undefined,
      (record) => (record.goostypeso = undefined),
    ),
    severalOf('品项小类', 'goostypeso', 'goodsTypes', '/goodTypes/report'),
    severalOf('品项类型', 'goodsStyle', 'goodsStyle', '/goodsStyle/report'),
    severalOf('储藏方式', 'goodsStoreId', 'goodsStore', '/goodsStore/report'),
    stockRow('库存不足', 'amountNotEnough', showsStock),
    stockRow('库存为0', 'amountZero', showsStock),
    entryRow('单据类型', 'billtypeId', '单据类型检索', {
      clearable: true,
      find: (keyword, _form, paging) =>
        findEntries('businessTypes', userUrl('/businessTypes'), {
          m: 'list4ShopOrderBill',
          paged: true,
          keyword,
          ...paging,
        }),
    }),
  ]
  return choiceFilter(rows)
}

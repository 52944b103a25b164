import { compareDateRange, getCustomAssignDate, setDate } from '@/core/pure/dates'
import { chooseOne, pickDate } from '@/ui/popups/choices'
import { lookUp } from '@/ui/popups/lookUp'
import type { OwnRow, ShowRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { runAction } from '@/ui/messages'
import { isChosen, unchosen, type Chosen } from './choices'
import DateRange from './DateRange.vue'

/** The query of a lookup: the typed text (null at first) and the page. */
export interface LookupQuery extends Record<string, unknown> {
  keyword: string | null
  start: number
  size: number
}

export interface LookupRow<Pair extends string> {
  label: string
  pair: Pair
  /** The title of the page that lists the entries. */
  title: string
  find(query: LookupQuery, filter: Record<Pair, Chosen>): Promise<object[] | undefined>
  /** Other pairs to reset when the user chooses an entry, and when he clears it. The two lists can differ. */
  choosingResets?: readonly Pair[]
  clearingResets?: readonly Pair[]
  /** Whether the row hides its clear button. */
  mustStay?(): boolean
}

/** A filter row whose value is chosen from a searchable list. */
export function lookup<Pair extends string>(row: LookupRow<Pair>): ShowRow<Record<NoInfer<Pair>, Chosen>> {
  const { label, pair, title, choosingResets = [], clearingResets = [], mustStay } = row
  return {
    kind: 'show',
    label,
    text: (filter) => filter[pair].name,
    isBlank: (filter) => !isChosen(filter[pair]),
    async tap(filter) {
      const { name, id } = await lookUp<Chosen>({
        title,
        find: (keyword, paging) =>
          row
            .find(Object.assign(paging, { keyword }) as object as LookupQuery, filter)
            .then((entries) => (entries ?? []) as Chosen[]),
      })
      Object.assign(filter, unchosen(...choosingResets), { [pair]: { name, id } })
    },
    canClear: (filter) => isChosen(filter[pair]) && !mustStay?.(),
    clear: (filter) => Object.assign(filter, unchosen(pair, ...clearingResets)),
  }
}

/** Searches a fixed list that needs no request. */
export const known =
  (entries: readonly Chosen[]) =>
  ({ keyword }: LookupQuery): Promise<Chosen[]> =>
    Promise.resolve(entries.filter(({ name }) => name.includes(keyword ?? '')))

/** A filter row with a few choices in an action sheet; one is always selected. */
export const sheetRow = <Pair extends string>(
  label: string,
  pair: Pair,
  choices: readonly Chosen[],
): ShowRow<Record<NoInfer<Pair>, Chosen>> => ({
  kind: 'show',
  label,
  text: (filter) => filter[pair].name,
  tap: async (filter) => Object.assign(filter, { [pair]: await chooseOne(choices, filter[pair].id) }),
})

/** The longest date range of a report, in days. */
const LONGEST = 31

interface Range {
  begin: string
  end: string
}

/** Keeps the picked date, and moves the other one if the range is too long or reversed. */
export function keepRange({ begin, end }: Range, picked: keyof Range): Range {
  if (begin && end && compareDateRange(begin, end, LONGEST)) return { begin, end }
  return picked === 'begin'
    ? { begin, end: setDate(getCustomAssignDate(begin, LONGEST)) }
    : { begin: setDate(getCustomAssignDate(end, -LONGEST)), end }
}

interface DateRangeRow<Field extends string> {
  /** The heading above the two dates; none if undefined. */
  heading?: string
  begin: Field
  end: Field
  /** The heading shows the range and a button to clear it. */
  canBeEmpty?: boolean
}

export function dateRange<Field extends string>(
  row: DateRangeRow<Field>,
): OwnRow<Record<NoInfer<Field>, string>> {
  return {
    kind: 'own',
    label: row.heading ?? row.begin,
    component: DateRange,
    bind: (filter) => ({
      heading: row.heading,
      canBeEmpty: row.canBeEmpty,
      begin: filter[row.begin],
      end: filter[row.end],
      onClear: () => Object.assign(filter, { [row.begin]: '', [row.end]: '' }),
      onPick: (picked: keyof Range) =>
        runAction(async () => {
          const date = setDate(await pickDate({ start: filter[row[picked]], type: 'date' }))
          const range = keepRange({ begin: filter[row.begin], end: filter[row.end], [picked]: date }, picked)
          Object.assign(filter, { [row.begin]: range.begin, [row.end]: range.end })
        }),
    }),
  }
}

/** Convert dates to the first and last second of the day; "" stays "". */
export const from = (date: string) => date && `${date} 00:00:00`
export const until = (date: string) => date && `${date} 23:59:59`

// Filter rows that several reports share.

export const shopArea = lookup<'shopArea' | 'shop' | 'store'>({
  label: '门店区域',
  pair: 'shopArea',
  title: '门店区域检索',
  find: ({ keyword }) => callApi('reportForm.getShopArea', { keyword }),
  choosingResets: ['shop', 'store'],
  clearingResets: ['shop'],
})

export const shopOfArea = lookup<'shopArea' | 'shop' | 'store'>({
  label: '机构名称',
  pair: 'shop',
  title: '机构名称检索',
  find: (query, { shopArea }) => callApi('reportForm.getShop', { ...query, shoparea: shopArea.id || null }),
  choosingResets: ['store'],
})

export const storeType = lookup<'storeType' | 'store'>({
  label: '仓库类型',
  pair: 'storeType',
  title: '仓库类型检索',
  find: (query) => callApi('reportForm.getStoreType', query),
  choosingResets: ['store'],
  clearingResets: ['store'],
})

export const storeOfType = lookup<'shop' | 'storeType' | 'store'>({
  label: '仓库名称',
  pair: 'store',
  title: '仓库检索',
  find: (query, { shop, storeType }) =>
    callApi('reportForm.getStore', { ...query, shopName: shop.id, houseType: storeType.id }),
})

export const storeOfShop = lookup<'shop' | 'store'>({
  label: '仓库名称',
  pair: 'store',
  title: '仓库检索',
  find: (query, { shop }) => callApi('reportForm.getStore', { ...query, shopName: shop.id }),
})

export const bigClass = lookup<'bigClass' | 'smallClass' | 'item'>({
  label: '品项大类',
  pair: 'bigClass',
  title: '品项大类检索',
  find: (query) => callApi('reportForm.getItemClass', { ...query, bigOrSmall: '1' }),
  choosingResets: ['smallClass', 'item'],
  clearingResets: ['smallClass', 'item'],
})

export const smallClass = lookup<'bigClass' | 'smallClass' | 'item'>({
  label: '品项小类',
  pair: 'smallClass',
  title: '品项小类检索',
  find: (query, { bigClass }) =>
    callApi('reportForm.getItemClass', { ...query, bigOrSmall: '2', goodsBigType: bigClass.id }),
  choosingResets: ['item'],
  clearingResets: ['item'],
})

export const itemType = lookup<'itemType' | 'item'>({
  label: '品项类型',
  pair: 'itemType',
  title: '品项类别检索',
  find: (query) => callApi('reportForm.getItemType', query),
  choosingResets: ['item'],
  clearingResets: ['item'],
})

export const item = lookup<'bigClass' | 'smallClass' | 'item'>({
  label: '品项名称',
  pair: 'item',
  title: '品项检索',
  find: (query, { bigClass, smallClass }) =>
    callApi('reportForm.getItem', { ...query, goodsBigType: bigClass.id, goodsSmallType: smallClass.id }),
})

export const itemOfType = lookup<'bigClass' | 'smallClass' | 'itemType' | 'item'>({
  label: '品项名称',
  pair: 'item',
  title: '品项检索',
  find: (query, { bigClass, smallClass, itemType }) =>
    callApi('reportForm.getItem', {
      ...query,
      goodsBigType: bigClass.id,
      goodsSmallType: smallClass.id,
      goodsStyle: itemType.id,
    }),
})

export const goods = lookup<'item'>({
  label: '商品名称',
  pair: 'item',
  title: '商品检索',
  find: (query) => callApi('reportForm.getItem', query),
})

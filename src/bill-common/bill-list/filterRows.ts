import { callApi } from '@/server'
import type { Named } from '../family'
import type { Choice } from '@/ui/popups/choices'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { lookupRow, type LookupRow, type Row } from '@/ui/rows/rows'

// Rows on the filter pages of most lists.

export const findGoods = (keyword: string | null, _form: unknown, paging: LookupPaging) =>
  callApi<{ goods?: Named[] }>('common.getGoodsListData', {
    data: { ...paging, paged: true, keyword },
  }).then(({ goods = [] }) => goods)

/** `fields` are sent together with the typed text. */
export const goodsRowWith = (fields: object) =>
  lookupRow<{ goods?: Named }>({
    label: '品项',
    field: 'goods',
    title: '品项检索',
    placeholder: '请选择',
    find: (keyword, form, paging) => findGoods(keyword, form, { ...fields, ...paging }),
  })

export const goodsRow = goodsRowWith({})

export const numberRow: Row<{ billNo?: string }> = {
  kind: 'text',
  label: '系统单号',
  field: 'billNo',
  placeholder: '请输入系统单号',
}

/** The choice that filters nothing. */
export const all = { id: null, name: '全部' }

interface ChoiceRow<Form> extends Pick<
  LookupRow<Form, Choice>,
  'label' | 'field' | 'title' | 'shown' | 'placeholder'
> {
  /** The choices after "全部". */
  choices: () => readonly Choice[]
  /** The typed text filters the choices. */
  searches?: boolean
}

/** The row for a choice between a few states. */
export const choiceRow = <Form extends object>({ choices, searches, ...row }: ChoiceRow<Form>) => ({
  ...lookupRow<Form>({
    placeholder: all.name,
    ...row,
    find: async (keyword) =>
      [all, ...choices()].filter(({ name }) => !searches || !keyword || name?.includes(keyword)),
  }),
  start: { id: all.id },
})

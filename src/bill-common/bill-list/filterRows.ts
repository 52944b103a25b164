import { $qyApi } from '@/server'
import type { Named } from '../family'
import { lookupRow, type Row } from '../rows/rows'

// Rows that stand on the filter pages of most lists.

export const goodsRow = lookupRow<{ goods?: Named }>({
  label: '品项',
  field: 'goods',
  title: '品项检索',
  placeholder: '请选择',
  paged: true,
  find: (keyword, _form, paging) =>
    $qyApi<{ goods?: Named[] }>('common.getGoodsListData')({
      data: { ...paging, paged: true, keyword },
    }).then(({ goods = [] }) => goods),
})

export const numberRow: Row<{ billNo?: string }> = {
  kind: 'text',
  label: '系统单号',
  field: 'billNo',
  placeholder: '请输入系统单号',
}

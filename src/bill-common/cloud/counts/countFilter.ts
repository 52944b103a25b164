import { callApi } from '@/server'
import { goodsRow, numberRow } from '../../bill-list/filterRows'
import type { ListFilter } from '../../bill-list/useBillList'
import type { Named } from '../../family'
import { lookupRow } from '@/ui/rows/rows'
import {
  centreRow,
  dateRefusal,
  dateRows,
  emptyFilter,
  filterBody,
  houseRow,
  type CloudFilter,
} from '../cloudList'

export const findBusinessTypes = (keyword: string | null) =>
  callApi<{ businessTypes?: Named[] }>('common.getBusinessTypeListData', {
    data: { m: 'list4CenterCheck', keyword },
  }).then(({ businessTypes = [] }) => businessTypes)

export interface CountFilter extends CloudFilter {
  house?: Named
  billType?: Named
}

/** The filter for counts, and for the bills of their differences. `names`: the request's fields, which differ. */
export const countFilter = (names: { centre: string; house: string }): ListFilter<CountFilter> => ({
  rows: [
    ...dateRows,
    centreRow((form) => Object.assign(form, { house: undefined, goods: undefined })),
    houseRow<CountFilter>('盘点仓库', 'house', '请先选择配送中心!', (form) => (form.goods = undefined)),
    goodsRow,
    lookupRow({
      label: '业务类型',
      field: 'billType',
      title: '单据类型检索',
      placeholder: '请选择',
      clearable: true,
      find: findBusinessTypes,
    }),
    numberRow,
  ],
  reset: () => ({ ...emptyFilter(), house: undefined, billType: undefined }),
  refusal: dateRefusal,
  body(form) {
    const { rdcId, ...fields } = filterBody(form)
    return {
      ...fields,
      [names.centre]: rdcId,
      [names.house]: form.house?.id,
      // A type that was chosen and cleared again is sent as null.
      businessType: form.billType && (form.billType.id ?? null),
    }
  },
})

import { setDate } from '@/core/pure/dates'
import { goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import {
  centreRow,
  cloudList,
  dateRows,
  emptyFilter,
  filterBody,
  dateRefusal,
  houseRow,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/ui/rows/rows'
import { centerInside4cld, type Header } from './family'
import { findBusinessTypes } from './headerRows'

interface Filter extends CloudFilter {
  outHouse?: Named
  inHouse?: Named
  businessType?: Named
}

export const listDefinition: BillListDefinition<Listed<Header>, Filter> = {
  ...cloudList(centerInside4cld),
  tabs: [
    { type: 'checkStateCld', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'recheckState', initial: null, body: ({ id }) => ({ reCheckState: id }) },
  ],
  batch: [auditTicked(centerInside4cld)],

  filter: {
    rows: [
      ...dateRows,
      centreRow((form) => Object.assign(form, { outHouse: undefined, inHouse: undefined, goods: undefined })),
      houseRow<Filter>('出库仓库', 'outHouse'),
      houseRow<Filter>('入库仓库', 'inHouse'),
      goodsRow,
      lookupRow({
        label: '单据类型',
        field: 'businessType',
        title: '单据类型检索',
        placeholder: '请选择',
        find: (keyword) => findBusinessTypes(keyword ?? ''),
      }),
      numberRow,
    ],
    reset: () => ({ ...emptyFilter(), endDate: setDate(), outHouse: undefined, inHouse: undefined }),
    refusal(form) {
      const { outHouse, inHouse } = form
      return (
        dateRefusal(form) ||
        (outHouse?.id !== undefined && outHouse.id === inHouse?.id && '出入库仓库不能相同!')
      )
    },
    body: (form) => ({
      ...filterBody(form),
      outHouseId: form.outHouse?.id,
      inHouseId: form.inHouse?.id,
      businessTypes: form.businessType?.id,
    }),
  },
}

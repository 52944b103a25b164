import { setDate } from '@/core/pure/dates'
import { numberRow } from '@/bill-common/bill-list/filterRows'
import type { BatchAction, BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { cloudList, dateRefusal, type Listed } from '@/bill-common/cloud/cloudList'
import { chooseOne } from '@/ui/popups/choices'
import { dateRow, show } from '@/ui/rows/rows'
import { orderFrontFunc } from '@/bill-common/orderActions'
import { dispatchBill4cld, refuseUnsupported, type Header } from './family'

type Bill = Listed<Header>

interface Filter {
  /** Has no effect yet: the server always filters by business date. */
  dateType?: { id: string; name: string }
  beginDate?: string
  endDate?: string
  billNo?: string
}

const businessDate = { id: '0', name: '业务日期' }
const dateTypes = [businessDate, { id: '1', name: '到货日期' }]

const dayRow = (label: string, field: 'beginDate' | 'endDate') =>
  dateRow<Filter>({ label, field, type: 'date', write: (date) => setDate(date) })

export const unsupportedAction = (text: string, type: BatchAction<Bill>['type']): BatchAction<Bill> => ({
  text,
  type,
  async run({ ticked }) {
    const ids = ticked().map(({ id }) => id)
    await orderFrontFunc('actionMulity', ids, text)
    refuseUnsupported(text)
  },
})

/** The definition shared by the lists of waiting and of cancelled bills. */
export const listDefinition: BillListDefinition<Bill, Filter> = {
  ...cloudList(dispatchBill4cld),
  fixed: { billStateFlag: '0', reCheckState: null },
  filter: {
    rows: [
      {
        ...show('日期类型', ({ dateType }: Filter) => dateType?.name),
        async tap(form) {
          form.dateType = await chooseOne(dateTypes, form.dateType?.id)
        },
      },
      dayRow('开始时间', 'beginDate'),
      dayRow('结束时间', 'endDate'),
      numberRow,
    ],
    reset: () => ({ dateType: businessDate, beginDate: '', endDate: '', billNo: '' }),
    refusal: (form) =>
      (!form.beginDate && form.endDate && '请选择开始日期!') ||
      (form.beginDate && !form.endDate && '请选择结束日期!') ||
      dateRefusal(form),
    body: ({ beginDate, endDate, billNo }) => ({
      businessDateStart: beginDate,
      businessDateEnd: endDate,
      sysBillCode: billNo || null,
    }),
  },
}

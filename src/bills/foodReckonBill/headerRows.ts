import { setDate } from '@/core/pure/dates'
import { clearAfter } from '@/bill-common/actions'
import { lookUp } from '@/ui/popups/lookUp'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type RowTab } from '@/ui/rows/rows'
import { findStores } from './lookups'
import { datesOf, type Bill, type Header } from './record'

/** Shows the days of the forecast. A tap on one only closes the list. */
async function showDates(bill: Bill): Promise<void> {
  const dates = datesOf(bill.lines).map((date) => ({ id: date, name: setDate(date) }))
  if (dates.length) await lookUp({ title: '预估天数', isShort: true, find: async () => dates })
}

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      {
        ...lookupRow<Header>({
          label: '门店',
          field: 'shopDTO',
          title: '门店检索',
          find: (keyword, _header, paging) => findStores(keyword, paging),
          before: clearAfter(bill, 'shopDTO', '切换门店将清空菜品预估数据，是否继续?'),
        }),
        isPlain: ({ autoType }) => autoType !== 1,
      },
      dateRow({ label: '业务日期', field: 'businessDate' }),
      {
        kind: 'show',
        label: '预估天数',
        text: () => datesOf(bill.lines).length,
        tap: () => showDates(bill),
        alwaysOn: true,
      },
      memoRow,
    ],
  },
  { name: '更多', rows: makerRows },
]

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { stateLabels } from '@/bill-common/j4/j4Header'
import type { HousePair } from '@/bill-common/lines'
import { isSearchClosed, searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { scanIntoSearch } from './codes'
import { countLines } from './count'
import { checkHeader, headerTabs } from './headerRows'
import { lineCell } from './lineRules'
import { allows, can, houseLabel, houseOf, type Bill, type Header, type Line } from './record'

const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    houseLabel,
    canDelete: true,
    codes: allows(bill.header, 'searchScans')
      ? {
          way: 'series',
          take: scanIntoSearch(bill),
          place: (pair) => `${houseLabel}${(pair as Partial<HousePair>).out?.name ?? ''}`,
        }
      : undefined,
    disabled: isSearchClosed(bill),
  })

/** `counted`: the steps that follow a count. */
export const contentOf = (bill: Bill, counted: CountSteps<Bill>): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  houseLabel,
  icons: () => [
    {
      icon: 'scanByHandheld',
      label: '红外扫码',
      shown: bill.isEditable() && can('scanBarCodesPDA'),
      tap() {
        checkHeader(bill)
        return countLines(bill, counted)
      },
    },
    {
      icon: 'addGoods',
      label: '添加品项',
      shown: bill.isEditable() && allows(bill.header, 'lines'),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

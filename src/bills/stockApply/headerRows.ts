import { clearAfter } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { businessTypesOf, findPurchasers, findShops } from '@/bill-common/j4/lookups'
import { approvalHeaderRows } from '@/bill-common/j4/approval'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { assignStates, can, shopLabel, type Bill, type Header } from './record'

export const dateLabel = () => (inEdition('ED_BIRCH') ? '申请日期' : '业务日期')

export const findApplyTypes = businessTypesOf({ m: 'list4StockApplyListBill' })

/** The business date. Without the right to change it, a tap shows a message, even on bills that are closed. */
function businessDateRow(): ShowRow<Header> {
  const row = dateRow<Header>({ label: dateLabel(), field: 'businessDate' })
  if (can('modifyBusinessDate')) return row
  return { ...row, alwaysOn: true, isPlain: () => true, tap: () => refuse('当前没有修改业务日期权限!') }
}

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: shopLabel(),
        field: 'shopDTO',
        title: `请选择${shopLabel()}`,
        find: findShops,
        before: clearAfter(bill, 'shopDTO', `更换${shopLabel()}会清空品项,是否继续?`),
        after: (header) => (header.stockEmpDTO = {}),
      }),
      businessDateRow(),
      dateRow({ label: '到货日期', field: 'arriveDate' }),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findApplyTypes,
      }),
      manualCodeRow,
      show('分派状态', ({ assignState }) => assignStates[assignState ?? -1]),
    ],
  },
  {
    name: '更多',
    rows: [
      lookupRow<Header, Named>({
        label: '采购人',
        field: 'stockEmpDTO',
        title: '采购人检索',
        clearable: true,
        refusal: ({ shopDTO }) => !shopDTO?.id && `请先选择${shopLabel()}!`,
        find: (keyword, { shopDTO }) => findPurchasers(keyword, shopDTO?.id),
      }),
      ...makerRows,
      memoRow,
      ...approvalHeaderRows(bill),
    ],
  },
]

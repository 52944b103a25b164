import type { Named } from '@/bill-common/family'
import { inEdition, shopWord } from '@/bill-common/editions'
import { makerRows, manualCodeRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type Row, type RowTab } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { findBusinessTypes } from './lookups'
import type { Header } from './record'

const weightStates = ['未称重', '待称重', '称重中', '已称重']

/** The shared memo row limits the length; here it is unlimited. */
export const memoRow: Row<Header> = {
  kind: 'text',
  label: '整单备注',
  field: 'billMemo',
  placeholder: '请输入整单备注',
}

export const headerTabs = (): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      show(shopWord(), ({ shopDTO }) => shopDTO?.name),
      show('盘点仓库', ({ houseDTO }) => houseDTO?.name),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      dateRow({
        label: '盘点日期',
        field: 'businessDate',
        disabled: () => !inEdition('ED_ALDER') || Number(store.systemParams.sysUpdateBillWorkDate) !== 1,
      }),
      manualCodeRow,
      memoRow,
      show('称重状态', ({ weightState }) => weightStates[weightState ?? -1]),
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      show('盘点方案', ({ planName }) => planName),
      show('生成方式', ({ hasSumBatch }) => (hasSumBatch ? '合批' : '分批')),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findBusinessTypes,
      }),
    ],
  },
]

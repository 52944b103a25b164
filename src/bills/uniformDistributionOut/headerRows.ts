import { clearAfter, refuseWhileOpen } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { supplementRow } from '@/bill-common/j4/receipts/receiptRows'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type Row, type RowTab } from '@/ui/rows/rows'
import { userUrl } from '@/server'
import { allows, isOn, type Bill, type Header } from './record'

export const dateLabel = () => (inEdition('ED_BIRCH') ? '出库日期' : '业务日期')

/** Checks the header before goods are added. */
export function checkHeader(bill: Bill): void {
  refuseWhileOpen<Header>([
    {
      applies: ({ businessDate }) => !businessDate,
      message: '请先选择业务日期!',
      toast: bill.id ? 'fail' : 'top',
    },
    { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
    { applies: ({ inShopDTO }) => !inShopDTO?.id, message: '请先选择门店!' },
  ])(bill, {})
}

const isMade = (header: Header) => !allows(header, 'header')

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '配送中心',
        field: 'rdcDTO',
        title: '请选择配送中心',
        disabled: isMade,
        find: (keyword, { id }) =>
          findEntries('shops', userUrl('/rdcs'), { keyword, selAll: id ? undefined : 'on' }),
        before: clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库、门店和单据明细，是否继续?'),
        after: (header) => (header.inShopDTO = {}),
      }),
      dateRow({ label: dateLabel(), field: 'businessDate', isFixed: isMade }),
      lookupRow<Header, Named>({
        label: '门店',
        field: 'inShopDTO',
        title: '请选择门店',
        disabled: isMade,
        refusal: ({ id, rdcDTO }) => !id && !rdcDTO?.id && refuse('请先选择配送中心!'),
        find: (keyword, { rdcDTO }) =>
          findEntries('shops', userUrl('/shopsByRdc'), { pid: rdcDTO?.id, keyword }),
        before: clearAfter(bill, 'inShopDTO', '更换门店会清空品项,是否继续?'),
      }),
      dateRow({ label: '到货日期', field: 'arriveDate', shown: (header) => !isMade(header) }),
      manualCodeRow,
      {
        kind: 'switch',
        label: '加急标识',
        field: 'expressFlag',
        shown: () => isOn('seeExpressFlag'),
        disabled: isMade,
      },
      memoRow,
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        shown: () => isOn('seeBillType'),
        disabled: isMade,
        clearable: true,
        find: businessTypesOf({ m: 'list4DistributionOutListBillEdit' }),
      }),
      supplementRow,
      { kind: 'number', label: '运费', field: 'freight', shown: () => isOn('seeFreight') },
      {
        kind: 'number',
        label: '件数',
        field: 'pieceAmount',
        decimals: 'none',
        min: 1,
        shown: () => isOn('seePieceAmount'),
      },
    ] satisfies Row<Header>[],
  },
]

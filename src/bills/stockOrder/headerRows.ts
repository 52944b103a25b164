import { clearAfter } from '@/bill-common/actions'
import { inEdition, shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { isMyTurn } from '@/bill-common/j4/j4Header'
import { businessTypesOf, findPurchasers } from '@/bill-common/j4/lookups'
import { approvalTurnRows } from '@/bill-common/j4/approval'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type Row, type RowTab } from '@/ui/rows/rows'
import { userUrl } from '@/server'
import { can, isOwn, type Bill, type Header } from './record'

export const shopLabel = () => `采购${shopWord()}`

export const dateLabel = () => (inEdition('ED_BIRCH') ? '订货日期' : '业务日期')

export const findOrderTypes = businessTypesOf({ billType: '7_1' })

const needsShop = ({ shopDTO }: Header) => !shopDTO?.id && `请选择${shopLabel()}！`

const isNotOwn = (header: Header) => !isOwn(header)

/** Orders that are delivered straight to a store get their date from the server. */
const isDirect = ({ stockType }: Header) => stockType === 1

const shopRow = (bill: Bill) =>
  lookupRow<Header, Named>({
    label: shopLabel(),
    field: 'shopDTO',
    title: `请选择${shopWord()}`,
    disabled: isNotOwn,
    find: (keyword) =>
      findEntries('shops', userUrl('/shops'), { m: 'list4ShopOtherOrderBill4Edit', keyword }),
    before: clearAfter(bill, 'shopDTO', () => `更换${bill.id ? shopWord() : '门店'}会清空品项,是否继续?`),
    after(header) {
      header.stockEmpDTO = {}
      if (bill.id) header.supplierDTO = {}
    },
  })

const supplierRow = (bill: Bill) =>
  lookupRow<Header, Named>({
    label: '供货商',
    field: 'supplierDTO',
    title: '供货商检索',
    disabled: isNotOwn,
    refusal: needsShop,
    find: (keyword, { shopDTO, stockType }) =>
      findEntries('suppliers', userUrl('/suppliers', shopDTO?.id), {
        ...{ paged: true, size: 50, start: 0, keyword },
        ...{ m: 'getListByKeywordToPlan', sType: stockType },
      }),
    before: clearAfter(bill, 'supplierDTO', '更换供货商会清空品项,是否继续?'),
  })

/** True if the memo can be typed. Approvers write it too: it is stored with their decision, for which they may save. */
export const isMemoOpen = (bill: Bill): boolean =>
  bill.isEditable('header') ||
  (isMyTurn(bill.header, bill) && can('save') && (can('agreedBill') || can('refuseBill')))

export function headerTabs(bill: Bill): RowTab<Header>[] {
  const closable = (row: Row<Header>): Row<Header> => ({
    ...row,
    disabled: (header) => !bill.isEditable('header') || Boolean(row.disabled?.(header)),
  })
  return [
    {
      name: '表头',
      rows: [
        shopRow(bill),
        supplierRow(bill),
        dateRow<Header>({ label: dateLabel(), field: 'businessDate', disabled: isDirect }),
        dateRow<Header>({ label: '到货日期', field: 'arriveDate', disabled: isDirect }),
        lookupRow<Header, Named>({
          label: '单据类型',
          field: 'businessTypeDTO',
          title: '单据类型检索',
          clearable: true,
          disabled: isDirect,
          find: findOrderTypes,
        }),
        show<Header>('配送中心', ({ rdcDTO }) => rdcDTO?.name),
      ].map(closable),
    },
    {
      name: '更多',
      rows: [
        closable(
          lookupRow<Header, Named>({
            label: '采购人',
            field: 'stockEmpDTO',
            title: '采购人检索',
            clearable: true,
            disabled: isNotOwn,
            refusal: needsShop,
            find: (keyword, { shopDTO }) => findPurchasers(keyword, shopDTO?.id),
          }),
        ),
        ...makerRows,
        closable(manualCodeRow),
        { ...memoRow, disabled: () => !isMemoOpen(bill) },
        ...approvalTurnRows(bill),
      ],
    },
  ]
}

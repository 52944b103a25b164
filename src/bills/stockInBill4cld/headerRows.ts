import type { BillFunction } from '@/core/pure/permissionTables'
import { acceptsOpenPeriod } from '@/bill-common/cloud/cloudBill'
import { businessManRow, centreOfBill, supplierOfBill } from '@/bill-common/cloud/inBoundHeader'
import { openPopup } from '@/ui/popups/popups'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { dateRow, fixed, type RowTab } from '@/ui/rows/rows'
import { stockInBill4cld, isHandMade, type Bill, type Header } from './family'
import PicturePage from './PicturePage.vue'

/** The header can be edited only on new bills and on those made by hand. */
export const isHeaderOpen = (bill: Bill): boolean =>
  bill.isEditable() && (!bill.header.id || isHandMade(bill.header))

export function headerTabs(bill: Bill): RowTab<Header>[] {
  /** Returns whether a partner is fixed. On a new bill everyone may choose it; later that needs a right. */
  const isFixed = (right: BillFunction<'stockInBill4cld'>) => () =>
    Boolean(bill.id) && !stockInBill4cld.can(right)

  return [
    {
      name: '表头',
      rows: [
        centreOfBill(bill, { disabled: isFixed('changeOrgan') }),
        supplierOfBill(bill, isFixed('modifySupplier')),
        dateRow({ label: '业务日期', field: 'businessDate', accepts: acceptsOpenPeriod }),
        fixed('业务类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
        businessManRow('stockInBill4cld'),
        memoRow,
      ],
    },
    {
      name: '更多',
      rows: [
        ...makerRows,
        { kind: 'number', label: '整单运费', field: 'transMoney', shown: () => isHeaderOpen(bill) },
        {
          kind: 'show',
          label: '附件',
          shown: ({ id }) => Boolean(id),
          alwaysOn: true,
          tap: () => openPopup(PicturePage, { bill }),
        },
      ],
    },
  ]
}

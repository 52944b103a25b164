import { clearAfter } from '@/bill-common/actions'
import { acceptsOpenPeriod } from '@/bill-common/cloud/cloudBill'
import { findCentres, findSuppliers } from '@/bill-common/cloud/cloudLookups'
import type { Named } from '@/bill-common/family'
import { openPopup } from '@/bill-common/popups/popups'
import { makerRows, memoRow } from '@/bill-common/rows/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { centreIn, isHandMade, type CentreInBill, type CentreInHeader } from './family'
import PicturePage from './PicturePage.vue'

const findBusinessMen = (searchText: string | null, { rdcDTO }: CentreInHeader) =>
  $qyApi<Named[]>('stockInBill4cld.getAccountListData')({ data: { searchText, rdcId: rdcDTO?.id ?? '' } })

/** Only a bill that was made by hand has a header of the user's own. */
export const isHeaderOpen = (bill: CentreInBill): boolean =>
  bill.isEditable() && (!bill.header.id || isHandMade(bill.header))

export function headerTabs(bill: CentreInBill): RowTab<CentreInHeader>[] {
  /** Whoever makes a bill chooses its partners; later that takes a right. */
  const isFixed = (right: string) => () => Boolean(bill.id) && !centreIn.can(right)

  return [
    {
      name: '表头',
      rows: [
        lookupRow({
          label: '配送中心',
          field: 'rdcDTO',
          title: '请选择配送中心',
          find: findCentres({ selAll: 'on' }),
          disabled: isFixed('changeOrgan'),
          before: clearAfter(bill, '修改配送中心将清空发货仓库和单据明细，是否继续?'),
        }),
        lookupRow({
          label: '供货商',
          field: 'supplierDTO',
          title: '请选择供货商',
          find: findSuppliers({ selAll: 'on' }),
          disabled: isFixed('modifySupplier'),
          before: clearAfter(bill, '修改供货商将清空发货仓库和单据明细，是否继续?'),
        }),
        dateRow({ label: '业务日期', field: 'businessDate', accepts: acceptsOpenPeriod }),
        // Looks like the rows around it, though there is only this type.
        { ...show('业务类型', ({ businessTypeDTO }) => businessTypeDTO?.name), tap: () => undefined },
        lookupRow({ label: '业务人', field: 'busUser', title: '请选择业务人', find: findBusinessMen }),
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

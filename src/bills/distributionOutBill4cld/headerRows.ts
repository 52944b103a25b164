import { clearAfter } from '@/bill-common/actions'
import { outBoundDates } from '@/bill-common/cloud/outBoundHeader'
import type { Named } from '@/bill-common/family'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { lookupRow, type RowTab } from '@/ui/rows/rows'
import { callApi } from '@/server'
import AttachmentRow from './AttachmentRow.vue'
import { distributionOutBill4cld, INTERVAL, type Bill, type Header } from './family'

const shopsOf = ({ shops }: { shops: Named[] }) => shops
const { businessDate, arriveDate } = outBoundDates(INTERVAL)

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: '配送中心',
        field: 'rdcDTO',
        title: '请选择配送中心',
        find: (keyword) =>
          callApi<{ shops: Named[] }>('distributionOutBill4cld.getRdcListData', {
            data: { keyword, ...(!bill.id && { selAll: 'on' }) },
          }).then(shopsOf),
        before: clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库、门店和单据明细，是否继续?'),
        after: (header) => (header.inShopDTO = {}),
      }),
      businessDate,
      lookupRow({
        label: '门店',
        field: 'inShopDTO',
        title: '请选择门店',
        refusal: ({ rdcDTO }) => !rdcDTO?.id && '请先选择配送中心!',
        find: (keyword, { rdcDTO }) =>
          callApi<{ shops: Named[] }>('distributionOutBill4cld.getInShopListData', {
            data: { pid: rdcDTO?.id, keyword },
          }).then(shopsOf),
        before: clearAfter(bill, 'inShopDTO', '更换门店会清空品项,是否继续?'),
      }),
      arriveDate,
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        find: (keyword) =>
          callApi<{ businessTypes?: Named[] }>('distributionOutBill4cld.getBillTypeListData', {
            data: { m: 'list4DistributionOutListBillEdit', keyword },
          }).then(({ businessTypes = [] }) => businessTypes),
      }),
      memoRow,
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      {
        kind: 'number',
        label: '整单运费',
        field: 'freight',
        disabled: () => !distributionOutBill4cld.can('editFreight'),
      },
      { kind: 'own', label: '附件', component: AttachmentRow, bind: () => ({ bill }) },
    ],
  },
]

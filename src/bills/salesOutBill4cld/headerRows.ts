import { clearAfter } from '@/bill-common/actions'
import { findCentres } from '@/bill-common/cloud/cloudLookups'
import { outBoundDates } from '@/bill-common/cloud/outBoundHeader'
import type { Named } from '@/bill-common/family'
import { lookUp } from '@/ui/popups/lookUp'
import { lookupRow, show, timeText, type Row, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { INTERVAL, type Consignee, type Bill, type Header } from './family'

interface Customer extends Named, Consignee {}

export const findCustomers = (keyword: string | null) =>
  callApi<{ customerDataVO: Customer[] }>('common.getCustomerListData', { data: { keyword } }).then(
    ({ customerDataVO }) => customerDataVO,
  )

const { businessDate, arriveDate } = outBoundDates(INTERVAL)

const consigneeRow = (
  label: string,
  field: keyof Consignee,
  look: { takesAll?: boolean; multiline?: boolean },
): Row<Header> => ({
  kind: 'text',
  label,
  holder: ({ linkDTO }) => linkDTO,
  addHolder: (header) => (header.linkDTO = {}),
  field,
  maxlength: 255,
  placeholder: `请输入${label}`,
  ...look,
})

/** The person who picks the goods, stored in two fields. A name without an id counts as empty. */
const pickerRow: ShowRow<Header> = {
  ...show('拣货人', ({ pickerId, pickerName }) => pickerId && pickerName),
  async tap(header) {
    const pickerDTO = await lookUp({
      title: '请选择拣货人',
      find: (searchText) =>
        callApi<Named[]>('stockInBill4cld.getAccountListData', {
          data: { searchText, rdcId: header.rdcDTO?.id ?? '' },
        }),
    })
    Object.assign(header, { pickerDTO, pickerId: pickerDTO.id, pickerName: pickerDTO.name })
  },
}

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: '配送中心',
        field: 'rdcDTO',
        title: '请选择配送中心',
        find: findCentres(),
        before: clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库、客户和单据明细，是否继续?'),
        after: (header) => (header.inShopDTO = {}),
      }),
      businessDate,
      lookupRow<Header, Customer>({
        label: '客户(付款方集团)',
        field: 'inShopDTO',
        title: '请选择客户',
        find: findCustomers,
        before: clearAfter(bill, 'inShopDTO', '更换客户会清空品项,是否继续?'),
        after(header, { consigneeNlame = '', consigneePhone = '', consigneeAddress = '' }) {
          header.linkDTO = { ...header.linkDTO, consigneeNlame, consigneePhone, consigneeAddress }
        },
      }),
      pickerRow,
      arriveDate,
      lookupRow({
        label: '业务类型',
        field: 'businessTypeDTO',
        title: '业务类型检索',
        find: (keyword) =>
          callApi<{ businessTypes?: Named[] }>('common.getBusinessTypeListData', {
            data: { m: 'list4SaleOutListBillEdit', keyword },
          }).then(({ businessTypes = [] }) => businessTypes),
      }),
    ],
  },
  {
    name: '更多1',
    rows: [
      consigneeRow('收货人', 'consigneeNlame', { takesAll: true }),
      consigneeRow('收货电话', 'consigneePhone', { takesAll: true }),
      consigneeRow('收货地址', 'consigneeAddress', { multiline: true }),
      {
        kind: 'text',
        label: '整单备注',
        field: 'billMemo',
        maxlength: 300,
        placeholder: '请输入整单备注',
        multiline: true,
      },
    ],
  },
  {
    name: '更多2',
    rows: [
      show('制单人', ({ billEmp }) => billEmp),
      show('制单日期', ({ billDate }) => timeText(billDate)),
      show('提交人', ({ submitEmp }) => submitEmp),
      show('提交日期', ({ submitDate }) => timeText(submitDate)),
      show('审核人', ({ checkEmp }) => checkEmp),
      show('审核日期', ({ checkDate }) => timeText(checkDate)),
    ],
  },
  {
    name: '更多3',
    rows: [
      show('复审人', ({ reCheckEmp }) => reCheckEmp),
      show('复审日期', ({ reCheckDate }) => timeText(reCheckDate)),
    ],
  },
]

import { clearAfter, refuseWhileOpen } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf, findHouses } from '@/bill-common/j4/lookups'
import type { House } from '@/bill-common/lines'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type Row, type RowTab } from '@/ui/rows/rows'
import { userUrl } from '@/server'
import { isByHand, isForeign, type Bill, type Header } from './record'

/** How bills were made, by `autoType`. */
export const ways = [
  { id: '0', name: '自动生成' },
  { id: '1', name: '手动生成' },
  { id: '6', name: '快速生成' },
  { id: '10', name: '禾采通2.0' },
  { id: '22', name: 'WMS生成' },
]

const deliveries: Partial<Record<number, string>> = { 2: '代发', 3: '直发' }
const payments = ['线下', '澄付', '微信', '支付宝', '预付货款']

/** Returns a lookup of customers. `more` adds conditions for the server. */
export const customersWith =
  (more?: object) =>
  (keyword: string | null, _record: unknown, paging: LookupPaging): Promise<Named[]> =>
    findEntries('employeeDTOData', userUrl('/customer'), { ...paging, ...more, keyword })

/** Checks the header before goods are added. */
export const checkHeader = refuseWhileOpen<Header>([
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!' },
  { applies: ({ shopDTO }) => !shopDTO?.id, message: '请先选择机构!' },
  { applies: ({ houseDTO }) => !houseDTO?.id, message: '请先选择仓库!' },
  { applies: ({ customerDTO }) => !customerDTO?.id, message: '请先选择客户!' },
])

/** Bills made by the server keep their header, except for the business date. */
const isMade = (header: Header) => !isByHand(header)

const foreignRow = (label: string, text: (header: Header) => unknown): Row<Header> => ({
  ...show(label, text),
  shown: isForeign,
})

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '机构',
        field: 'shopDTO',
        title: '请选择机构',
        disabled: isMade,
        find: (keyword, _header, paging) =>
          findEntries('shops', userUrl('/enableshop'), { ...paging, keyword, disableFlag: 1 }),
        before: clearAfter(bill, 'shopDTO', '更换机构会清空品项,是否继续?'),
        after: (header) => Object.assign(header, { houseDTO: {}, customerDTO: {} }),
      }),
      lookupRow<Header, House>({
        label: '发货仓库',
        field: 'houseDTO',
        title: '仓库检索',
        disabled: isMade,
        refusal: ({ id, shopDTO }) => !shopDTO?.id && refuse(id ? '请先选择调入机构！' : '请先选择机构！'),
        find: (keyword, { shopDTO }) => findHouses(keyword, shopDTO?.id),
        before: clearAfter(bill, 'houseDTO', '更换仓库会清空品项,是否继续?'),
      }),
      lookupRow<Header, Named>({
        label: '客户',
        field: 'customerDTO',
        title: '客户检索',
        disabled: isMade,
        find: customersWith(),
        before: clearAfter(bill, 'customerDTO', '更换客户会清空品项,是否继续?'),
      }),
      dateRow({ label: '业务日期', field: 'businessDate', isFixed: ({ autoType }) => autoType === 0 }),
      dateRow({ label: '到货日期', field: 'arriveDate', disabled: isForeign, isFixed: isMade }),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        disabled: isMade,
        clearable: true,
        find: businessTypesOf({ billType: '56_1' }),
      }),
      show('外销属性', ({ stockType = 0 }) => deliveries[stockType]),
      foreignRow('第三方单号', ({ thirdPartyId }) => thirdPartyId),
      foreignRow('付款方式', ({ paymentWay = -1 }) => payments[paymentWay]),
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      { ...manualCodeRow, disabled: isForeign },
      show('生成方式', ({ autoType }) => ways.find(({ id }) => id === String(autoType))?.name),
      { ...memoRow, disabled: isForeign },
      foreignRow('联系人', ({ orderUser }) => orderUser),
      foreignRow('联系方式', ({ orderPhone }) => orderPhone),
      foreignRow('收货地址', ({ orderAddress }) => orderAddress),
    ],
  },
]

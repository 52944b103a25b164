import { clearAfter, refuseWhileOpen, type Step } from '@/bill-common/actions'
import { inEdition, shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findPurchasers, findShops } from '@/bill-common/j4/lookups'
import { sendState } from '@/bill-common/j4/returns/returnLine'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { isForeign, type Bill, type Header } from './record'

export const shopLabel = () => `退货${shopWord()}`
export const dateLabel = () => (inEdition('ED_BIRCH') ? '退货日期' : '业务日期')

/** How returns were made, by `autoType`. */
export const ways: Partial<Record<number, string>> = {
  0: '自动生成',
  1: '手动生成',
  10: '禾采通2.0',
  14: '一键退货生成',
  19: '第三方生成',
  20: '快速退调',
  22: 'WMS生成',
}

/** Returns a lookup of business types. A bill uses "21_0", the list "21". */
export const findTypes =
  (billType: '21' | '21_0') =>
  (keyword: string | null, _form: unknown, paging: LookupPaging): Promise<Named[]> =>
    callApi<{ businessTypes?: Named[] }>('j4common.getBusinessTypes', {
      data: { paged: true, keyword, billType, ...paging },
    }).then(({ businessTypes = [] }) => businessTypes)

/** Checks the header before most actions. Returns of another system have got organisation and supplier there. */
export const checkHeader: Step<Bill> = (bill, run) =>
  refuseWhileOpen<Header>([
    { message: '请先选择业务日期!', toast: 'fail', applies: ({ businessDate }) => !businessDate },
    {
      message: `请先选择${shopLabel()}!`,
      toast: 'fail',
      applies: (header) => !isForeign(header) && !header.shopDTO?.id,
    },
    {
      message: '请先选择供货商!',
      toast: 'fail',
      applies: (header) => !isForeign(header) && !header.supplierDTO?.id,
    },
  ])(bill, run)

const needsShop = ({ shopDTO }: Header) => !shopDTO?.id && `请选择${shopWord()}！`

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: shopLabel(),
        field: 'shopDTO',
        title: `请选择${shopLabel()}`,
        disabled: isForeign,
        find: findShops,
        before: clearAfter(bill, 'shopDTO', `更换${shopLabel()}清空明细,是否继续?`),
        after(header) {
          header.stockEmpDTO = {}
          if (bill.id) header.supplierDTO = {}
        },
      }),
      lookupRow<Header, Named>({
        label: '供货商',
        field: 'supplierDTO',
        title: '请选择供货商',
        disabled: isForeign,
        refusal: needsShop,
        find: (searchText, { shopDTO }, paging) =>
          callApi<{ suppliers?: Named[] }>('j4common.getSuppliers', shopDTO?.id ?? '', {
            data: { paged: true, searchText, ...paging },
          }).then(({ suppliers = [] }) => suppliers),
        before: clearAfter(bill, 'supplierDTO', '更换供货商会清空品项,是否继续?'),
      }),
      show('发单状态', sendState),
      show('采购类型', () => '自采'),
      dateRow({ label: dateLabel(), field: 'businessDate' }),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '请选择单据类型',
        clearable: true,
        find: findTypes('21_0'),
      }),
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
        refusal: needsShop,
        find: (keyword, { shopDTO }) => findPurchasers(keyword, shopDTO?.id),
      }),
      ...makerRows,
      show('生成方式', ({ autoType = -1 }) => ways[autoType]),
      manualCodeRow,
      memoRow,
    ],
  },
]

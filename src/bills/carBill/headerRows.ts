import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { findHouses, findShops } from '@/bill-common/j4/lookups'
import type { House } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { findBusinessTypes } from './lookups'
import type { Bill, Header } from './record'

const ways = ['自动生成', '手动生成', '完工入库']

/** The refusal ends in different punctuation on new and stored bills. */
const needsShop = ({ id, shopDTO }: Header): string | false =>
  !shopDTO?.id && (id ? '请先选择机构!' : refuse('请先选择机构！'))

const houseRow = (
  bill: Bill,
  label: '成品仓库' | '材料仓库',
  field: 'inHouseDTO' | 'outHouseDTO',
): ShowRow<Header> =>
  lookupRow<Header, House>({
    label,
    field,
    title: `${label}检索`,
    refusal: needsShop,
    find: (keyword, { shopDTO }) => findHouses(keyword, shopDTO?.id),
    before: clearAfter(bill, field, `更换${label}会清空品项,是否继续?`),
  })

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '所属机构',
        field: 'shopDTO',
        title: '请选择机构',
        find: findShops,
        before: clearAfter(bill, 'shopDTO', '更换机构会清空品项,是否继续?'),
        after: (header) => Object.assign(header, { inHouseDTO: {}, outHouseDTO: {} }),
      }),
      dateRow({ label: '业务日期', field: 'businessDate' }),
      houseRow(bill, '成品仓库', 'inHouseDTO'),
      houseRow(bill, '材料仓库', 'outHouseDTO'),
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findBusinessTypes,
      }),
      show('生成方式', ({ autoType = -1 }) => ways[autoType]),
    ],
  },
  { name: '更多', rows: [manualCodeRow, ...makerRows, memoRow] },
]

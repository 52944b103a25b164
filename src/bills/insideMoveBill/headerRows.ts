import { clearAfter } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { approvalTurnRows } from '@/bill-common/j4/approval'
import type { House } from '@/bill-common/lines'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { $qySysAuth } from '@/core/state/auth'
import { callApi, userUrl } from '@/server'
import { runAction } from '@/ui/messages'
import { checkPair, directionRow, forgetDirection, type Pair } from './directions'
import { autoTypes, type Bill, type Header } from './record'

/** The differences between the two warehouse rows. */
const outSide = {
  field: 'outHouseDTO',
  label: '出库仓库',
  m: 'getOutHouseListForInsideMove',
  needsShop: () => `请先选择${shopWord()}！`,
  other: ({ inHouseDTO }: Header) => inHouseDTO?.id,
} as const

const inSide = {
  field: 'inHouseDTO',
  label: '入库仓库',
  m: 'getInHouseListForInsideMove',
  needsShop: () => `请选择${shopWord()}！`,
  other: ({ outHouseDTO }: Header) => outHouseDTO?.id,
} as const

function houseRow(bill: Bill, pair: Pair, side: typeof outSide | typeof inSide): ShowRow<Header> {
  const { field, label, m, needsShop, other } = side
  const clearLines = clearAfter(bill, field, `更换${label}会清空品项,是否继续?`)
  return {
    ...lookupRow<Header, House>({
      label,
      field,
      title: `${label}检索`,
      refusal(header) {
        if (!header.shopDTO?.id) return header.id ? needsShop() : refuse(needsShop())
        return side === inSide && !header.outHouseDTO?.id && refuse('请先选择出库仓库！')
      },
      find(keyword, header, paging) {
        // On a new bill, the server searches the receiving warehouse under the user's own organisation.
        const owner = side === inSide && !header.id ? undefined : header.shopDTO?.id
        const places = { orgId: header.shopDTO?.id, houseId: other(header) }
        return findEntries('shops', userUrl('/houses', owner), {
          ...{ m, ...places, ...paging },
          paged: true,
          keyword,
        })
      },
      before: clearLines,
      after: (header) => void runAction(() => checkPair(header, field, pair)),
    }),
    clear: (header) =>
      void runAction(async () => {
        await clearLines()
        header[field] = {}
        forgetDirection(header, pair)
      }),
  }
}

const findShops = (keyword: string | null, _header: Header, paging: LookupPaging): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops'), { ...paging, paged: true, keyword, m: 'getShopListForInsideMove' })

export const findBillTypes = (data: object): Promise<Named[]> =>
  callApi<{ businessTypes?: Named[] }>('insideMoveBill.getBusinessTypes', {
    data: { paged: true, ...data },
  }).then(({ businessTypes = [] }) => businessTypes)

export const headerTabs = (bill: Bill, pair: Pair): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: shopWord(),
        field: 'shopDTO',
        title: `请选择${shopWord()}`,
        find: findShops,
        before: clearAfter(bill, 'shopDTO', `更换${shopWord()}会清空品项,是否继续?`),
        after: (header) => Object.assign(header, { inHouseDTO: {}, outHouseDTO: {}, billFood: [] }),
      }),
      houseRow(bill, pair, outSide),
      houseRow(bill, pair, inSide),
      directionRow(pair),
      dateRow({
        label: '业务日期',
        field: 'businessDate',
        isFixed: () => !$qySysAuth('shopMoveApplyBill.editWorkDate'),
      }),
      manualCodeRow,
      show('生成方式', ({ autoType }) => autoTypes[autoType ?? -1]),
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: (keyword, _header, paging) => findBillTypes({ billType: '23_0', keyword, ...paging }),
      }),
      ...approvalTurnRows(bill),
      memoRow,
    ],
  },
]

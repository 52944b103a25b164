import { $qyTypeMiddleware } from '@/core/pure/states'
import type { CommonTypeName } from '@/core/pure/stateTables'
import { clearAfter } from '@/bill-common/actions'
import { findCentres, findHouses } from '@/bill-common/cloud/cloudLookups'
import { findBusinessTypes } from '@/bill-common/cloud/counts/countFilter'
import type { Named } from '@/bill-common/family'
import { chooseOne } from '@/ui/popups/choices'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type Row, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import type { CountedHouse, Bill, Header } from './family'

const { getCommonTypeItemById, getCommonTypeList } = $qyTypeMiddleware

/** A header row for one of a few codes. Choosing the current code again counts as a change. */
const codeRow = (
  label: string,
  field: 'unCheckItemDoType' | 'groupFlag' | 'costType',
  codes: CommonTypeName,
  before?: (id: unknown) => unknown,
): ShowRow<Header> => ({
  ...show(label, (header) => getCommonTypeItemById(codes)(header[field]).name),
  field,
  async tap(header) {
    const { id } = await chooseOne(getCommonTypeList(codes) ?? [], header[field], { takesAgain: true })
    await before?.(id)
    Object.assign(header, { [field]: id })
  },
})

function placeRows(bill: Bill): Row<Header>[] {
  bill.linesDependOn('rdcDTO')
  const clearLines = clearAfter(bill, 'houseDTO', '切换关联品项的仓库将清空单据明细，是否继续?')
  return [
    lookupRow({
      label: '配送中心',
      field: 'rdcDTO',
      title: '请选择配送中心',
      find: findCentres(),
      async before() {
        const lines = bill.hasLines() ? '和单据明细' : ''
        await showConfirm({ message: `修改配送中心将清空盘点仓库${lines}，是否继续?` })
        bill.clearLines()
      },
      after: (header) => (header.houseDTO = {}),
    }),
    lookupRow<Header, CountedHouse>({
      label: '盘点仓库',
      field: 'houseDTO',
      title: '请选择盘点仓库',
      refusal: ({ rdcDTO }) => !rdcDTO?.id && '请先选择配送中心!',
      find: (keyword, { rdcDTO }) => findHouses(rdcDTO?.id)(keyword),
      before: (_header, { refItemFlag }) => refItemFlag === '1' && clearLines(),
    }),
    lookupRow({
      label: '盘点分类',
      field: 'checkTypeDTO',
      title: '请选择盘点分类',
      find: (keyword, { rdcDTO }) =>
        callApi<{ baseDataVO?: Named[] }>('centerCheckBill4cld.getCheckTypeList', {
          data: { ...(keyword && { keyword }), organId: rdcDTO?.id },
        }).then(({ baseDataVO = [] }) => baseDataVO),
      before: clearAfter(bill, 'checkTypeDTO', '切换盘点分类将清空单据明细，是否继续?'),
    }),
    dateRow({ label: '业务日期', field: 'businessDate' }),
  ]
}

function wayRows(bill: Bill): Row<Header>[] {
  const clearLines = clearAfter(bill, 'costType', '修改成本类型将清空单据明细，是否继续?')
  return [
    {
      ...codeRow('未盘品项', 'unCheckItemDoType', 'notCheckType'),
      disabled: ({ id, unCheckItemDoTypeEnable }) => !id && !unCheckItemDoTypeEnable,
    },
    codeRow('盘点方式', 'groupFlag', 'checkWay'),
    codeRow('成本类型', 'costType', 'costType', (id) => id !== null && clearLines()),
    lookupRow({
      label: '业务类型',
      field: 'businessTypeDTO',
      title: '单据类型检索',
      find: findBusinessTypes,
    }),
  ]
}

/** The rows of the create screen. Changes there need no question, as the bill has no lines yet. */
export const newBillRows = (bill: Bill) => [...placeRows(bill), ...wayRows(bill)]

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  { name: '表头1', rows: [...placeRows(bill), show('业务人员', ({ busUser }) => busUser?.name)] },
  { name: '表头2', rows: wayRows(bill) },
  { name: '更多', rows: [memoRow, ...makerRows] },
]

import type { BillFamily } from '@/core/pure/billFamilies'
import { setDateTime } from '@/core/pure/dates'
import { readNumber, toFixedZPX } from '@/core/pure/numbers'
import { $qyStateMiddleware } from '@/core/pure/states'
import { router } from '@/core/router'
import { $qyAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { billScreen } from '../../billScreen'
import type { ContentDefinition } from '../../BillContent.vue'
import type { BillListDefinition } from '../../bill-list/useBillList'
import type { CloudHeader } from '../cloudBill'
import { defineCloudFamily } from '../cloudFamily'
import { cloudList, openPeriod, type Listed } from '../cloudList'
import { useCloudBill } from '../useCloudBill'
import type { Named } from '../../family'
import type { CellDefinition } from '../../line-list/cell'
import { editLine, searchLines } from '../../line-list/linePopups'
import { liveLines, type BillLine } from '../../lines'
import { makerRows, memoRow } from '../../headerRows'
import { show, timeText, type Row } from '@/ui/rows/rows'
import type { BillEditor } from '../../useBillEditor'
import { countFilter } from './countFilter'

// The audit of a count makes two bills of its differences: surplus goods come in, missing ones go out. Both are
// read-only, and differ only in the names of their fields.

export interface DifferenceHeader extends CloudHeader {
  getOrgan?: Named
  sendOrgan?: Named
  inStore?: Named
  outStore?: Named
  sumInMoney?: number
  sumOutMoney?: number
  sortingState?: string
  /** Id of the count that this bill belongs to. */
  fatherId?: string
}

export interface DifferenceLine extends BillLine {
  itemPack?: Named | null
  mainUnit?: string
  mainAmount?: number
  price?: number
  busUnitInAmount?: number
  busUnitOutAmount?: number
  inMoney?: number
  outMoney?: number
  assistUnit?: string
  inAssistAmount?: number
  outAssistAmount?: number
  productDate?: number
  batchCode?: string
  memo?: string
}

interface Names {
  routes: BillFamily
  operations: 'centerCheckIn4cld' | 'centerCheckOut4cld'
  centre: 'getOrgan' | 'sendOrgan'
  house: 'inStore' | 'outStore'
  amount: 'busUnitInAmount' | 'busUnitOutAmount'
  money: 'inMoney' | 'outMoney'
  assistAmount: 'inAssistAmount' | 'outAssistAmount'
  amountLabel: string
  moneyLabel: string
  /** The total of all lines, in the list. */
  sum: 'sumInMoney' | 'sumOutMoney'
  /** The names of centre and warehouse in the list's filter request. */
  filter: { centre: string; house: string }
}

type DifferenceBill = BillEditor<DifferenceHeader, DifferenceLine>

const { getStateName } = $qyStateMiddleware

export function defineDifference({ routes, operations, ...names }: Names) {
  const { centre, house, amount, money, assistAmount, amountLabel, moneyLabel } = names
  const family = defineCloudFamily<DifferenceHeader, DifferenceLine, typeof operations>({
    ...routes,
    rights: operations,
    operations,
    billRights: 'none',
    isEditable: () => false,
  })

  const list: BillListDefinition<Listed<DifferenceHeader>, object> = {
    ...cloudList(family),
    unfiltered: openPeriod,
    fixed: { billStateFlag: '0', weightState: null },
    filter: countFilter(names.filter),
  }

  const editorRows: Row<DifferenceLine>[] = [
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    show('品项名称', ({ goodsDTO }) => goodsDTO?.name),
    show('规格', ({ goodsDTO }) => goodsDTO?.spec),
    show('单位', ({ mainUnit }) => mainUnit),
    show('单价', ({ price }) => price),
    show('数量', (line) => line[amount]),
    show('金额', (line) => line[money]),
    {
      ...show('辅助单位', ({ assistUnit }: DifferenceLine) => assistUnit),
      shown: ({ assistUnit }) => Boolean(assistUnit),
    },
    {
      ...show('辅助数量', (line: DifferenceLine) => line[assistAmount]),
      shown: ({ assistUnit }) => Boolean(assistUnit),
    },
    show('生产时间', ({ productDate }) => productDate && setDateTime(productDate)),
    show('批次号', ({ batchCode }) => batchCode),
    show('主单位', ({ mainUnit }) => mainUnit),
    show('主单位数量', ({ mainAmount }) => mainAmount),
    { kind: 'text', label: '备注', field: 'memo' },
  ]

  const cell: CellDefinition<DifferenceLine> = {
    rows: [
      { label: '规格：', text: ({ goodsDTO }) => goodsDTO?.spec },
      { label: '包装信息：', text: ({ itemPack }) => itemPack?.name },
      { label: '单位：', text: ({ mainUnit }) => mainUnit },
      { label: '单价：', text: ({ price }) => price },
      { label: amountLabel, text: (line) => line[amount] },
      { label: moneyLabel, text: (line) => line[money] },
    ],
    edit: (line) => editLine(line, editorRows, true),
  }

  const contentOf = (bill: DifferenceBill): ContentDefinition<DifferenceHeader, DifferenceLine> => ({
    tabs: [
      {
        name: '表头',
        rows: [
          show('配送中心', (header) => header[centre]?.name),
          show('盘点仓库', (header) => header[house]?.name),
          show('业务人员', ({ busUser }) => busUser?.name),
          show('业务日期', ({ businessDate }) => timeText(businessDate)),
          show('单据类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
          memoRow,
        ],
      },
      { name: '更多', rows: makerRows },
    ],
    states: ({ sortingState, billStateFlag }) => [
      $qyAuth('distributionOutBill4cld.sortingState')
        ? getStateName('sortingState')(sortingState ?? '')
        : undefined,
      getStateName('stateCld')(billStateFlag ?? ''),
    ],
    cell,
    summary() {
      const sum = liveLines(bill.lines).reduce((total, line) => total + readNumber(line[money]), 0)
      return `总金额：${toFixedZPX(sum, store.sysMoneyPointSize)}`
    },
    icons: () => [
      {
        icon: 'search',
        label: '搜索品项',
        tap: () => searchLines(bill.lines, { cell, disabled: true }),
      },
    ],
    canDelete: () => false,
  })

  return { family, list, contentOf, centre, house, sum: names.sum }
}

export type Difference = ReturnType<typeof defineDifference>

/** Returns the details screen, with a button that leads to the count. */
export const differenceScreen = ({ family, contentOf }: Difference) =>
  billScreen(() => {
    const { bill, buttons } = useCloudBill(family, {
      actions: [
        {
          text: '去盘点单',
          type: 'primary',
          // The count replaces this screen in the history, so that "back" leads to the list.
          steps: [
            ({ header }) =>
              router.replace({ name: 'centerCheckBill4cldDetails', query: { orderId: header.fatherId } }),
          ],
        },
      ],
      leaving: {},
    })
    return { bill, buttons, content: contentOf(bill) }
  })

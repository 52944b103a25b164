import { h, type Component, type FunctionalComponent } from 'vue'
import { $qyStateMiddleware } from '@/core/pure/states'
import { $qyAuth } from '@/core/state/auth'
import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editLine, searchLines, weighLine, type LineSearchOptions } from '@/bill-common/line-list/linePopups'
import { openPopup } from '@/bill-common/popups/popups'
import { $qyNative } from '@/device/bridge'
import { addGoods, storeLines } from './actions'
import CountPad from './CountPad.vue'
import { calculation, count, numberAdded } from './counting'
import { newCountPad, type CountPadState } from './countPad'
import { stockCount, type StockCountBill, type StockCountHeader, type StockCountLine } from './family'
import { headerTabs } from './headerRows'
import LineCounts from './LineCounts.vue'
import { editorRows } from './lineRows'
import ScanPage from './ScanPage.vue'

const { getStateName } = $qyStateMiddleware

interface CellProps {
  line: StockCountLine
  disabled?: boolean
}

async function weigh(line: StockCountLine): Promise<void> {
  count(line, 'busFactAmount1', calculation.computeAmountByWeight(await weighLine(line), line))
}

/** A line on a page that the keypad belongs to. */
function countCell(bill: StockCountBill, pad: CountPadState): CellDefinition<StockCountLine> {
  const own: FunctionalComponent<CellProps> = (props) => h(LineCounts, { ...props, pad })
  own.props = ['line', 'disabled']
  return {
    rows: [],
    own: own as Component,
    title: ({ goodsDTO }) => `${goodsDTO?.name} ${goodsDTO?.code}`,
    mark: ({ scanFlag }) => scanFlag === 1 && '已扫码',
    isActive: (line) => pad.fieldOf(line) !== undefined,
    edit: (line) => editLine(line, editorRows, !bill.isEditable()),
    readsUnmarked: true,
  }
}

/** Lines are found, counted and deleted on a page of their own, and stored when that is saved. */
async function editLines(
  bill: StockCountBill,
  options: Partial<LineSearchOptions<StockCountLine>> = {},
): Promise<void> {
  // Otherwise the edits would be lost to the reading that is still due.
  if (bill.outdated) await bill.catchUp()
  const pad = newCountPad()
  const page: FunctionalComponent<{ lines: StockCountLine[] }> = ({ lines }) => h(CountPad, { lines, pad })
  page.props = ['lines']
  const mayDelete = stockCount.can('delDetail')
  const lines = await searchLines(bill.lines, {
    cell: countCell(bill, pad),
    keypad: { page: page as Component, isOpen: () => pad.key !== '' },
    canDelete: mayDelete,
    canDeleteTicked: mayDelete,
    unticksHidden: true,
    disabled: !bill.isEditable(),
    scanHouse: bill.header.houseDTO,
    scanLabel: '盘点仓库：',
    scansReadOnly: true,
    scan: (code, { lines: searched }) =>
      openPopup(ScanPage, {
        code,
        header: bill.header,
        lines: searched,
        byCamera: Boolean(options.readCode),
      }),
    ...options,
  })
  numberAdded(bill.lines, lines)
  bill.lines = lines
  await runSteps(bill, storeLines)
}

export function contentOf(
  bill: StockCountBill,
  pad: CountPadState,
): ContentDefinition<StockCountHeader, StockCountLine> {
  /** Also while the bill waits to be read again: whatever is tapped does that first. */
  const isOpen = () => stockCount.isOpenToUser(bill.header)

  return {
    tabs: headerTabs(bill),
    states: ({ sortingState, billStateFlag }) => [
      $qyAuth('distributionOutBill4cld.sortingState')
        ? getStateName('sortingState')(sortingState ?? '')
        : undefined,
      getStateName('stateAndRecheckSingleCld')(billStateFlag ?? ''),
    ],
    cell: { ...countCell(bill, pad), weigh },
    icons: () => [
      {
        icon: 'add-o',
        label: '添加品项',
        shown: isOpen() && stockCount.can('allAddDetail'),
        tap: () => runSteps(bill, addGoods(false)),
      },
      {
        icon: 'photograph',
        label: '扫码',
        shown: isOpen(),
        tap: () => editLines(bill, { title: '扫码', readCode: $qyNative.barcodeScan }),
      },
      { icon: 'search', label: '搜索品项', tap: () => editLines(bill) },
    ],
    canDelete: () => stockCount.can('delDetail'),
  }
}

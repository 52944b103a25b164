import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { countedLine, countIntoBill, savesCount, type CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { findHouses, findPickedUnits } from '@/bill-common/j4/lookups'
import { stockHouses, stockPicker } from '@/bill-common/j4/lines/stockPicker'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { findByBarCode } from '@/bill-common/scan/codes'
import { wasCounted } from '@/bill-common/scan/count'
import { countGoods } from '@/bill-common/scan/countGoods'
import { checkHeader } from './actions'
import { otherOut } from './family'
import { headerTabs } from './headerRows'
import { money } from './lineMoney'
import { countCell, lineCell, readLine, searchBill } from './lineRules'
import { can, houseOf, type Bill, type Header, type Line } from './record'

export async function addLines(bill: Bill): Promise<void> {
  checkHeader(bill)
  const { shopDTO, businessDate } = bill.header
  await fillHouse(bill, {
    title: '编辑其他出库单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: stockHouses(shopDTO?.id),
    picker: (house) =>
      stockPicker<Line>({
        shopId: shopDTO?.id,
        businessDate,
        house,
        money,
        locks: weighedLocks,
        readCode: readLine(bill, house.id),
        findUnits: findPickedUnits,
      }),
  })
}

/** Counts goods with the handheld's scanner, warehouse by warehouse. */
async function countLines(bill: Bill, steps: CountSteps<Bill>): Promise<void> {
  checkHeader(bill)
  const shopId = bill.header.shopDTO?.id
  await countIntoBill(bill, steps, (storeHalfway) =>
    countGoods(bill.lines, {
      amount: 'busUnitOutAmount',
      houseOf,
      cell: countCell,
      // Lines imported from another system (`autoType` 10) can't be counted again.
      disabled: !bill.isEditable() || bill.header.autoType === 10,
      countsOn: wasCounted,
      find: findByBarCode<Line>,
      add(scanned, house) {
        const line = countedLine(scanned, house)
        money.followAmount(line, 'scanAmount')
        return line
      },
      follow: (line) => money.followAmount(line, 'scanAmount'),
      setAmount: money.setAmount,
      houses: {
        lookup: { title: '请选择仓库', find: (keyword, paging) => findHouses(keyword, shopId, paging) },
        save: storeHalfway,
      },
    }),
  )
}

/** `counted`: the steps that follow a count. */
export const contentOf = (bill: Bill, counted = savesCount(otherOut)): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    {
      icon: 'scanByHandheld',
      label: '红外扫码',
      shown: bill.isEditable() && can('scanBarCodesPDA'),
      tap: () => countLines(bill, counted),
    },
    { icon: 'addGoods', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

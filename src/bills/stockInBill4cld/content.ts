import { ref } from 'vue'
import { refuseFor, runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/cloud/cloudBill'
import { findHouses } from '@/bill-common/cloud/cloudLookups'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { editHouses, searchLines, type HouseEditorOptions } from '@/bill-common/line-list/linePopups'
import { scanIntoHouse } from '@/bill-common/scan/scanIntoHouse'
import { showAlert } from '@/ui/messages'
import { headerReasons } from './actions'
import { cameraFor } from './cameraScan'
import {
  centreIn,
  houseOf,
  isHandMade,
  type CentreInBill,
  type CentreInHeader,
  type CentreInLine,
} from './family'
import { goodsPicker } from './goods'
import { headerTabs, isHeaderOpen } from './headerRows'
import { lineCell } from './lineRules'
import { scanFor } from './searchScan'

const houseLabel = '入库仓库：'

const checkHeader = (bill: CentreInBill) =>
  runSteps(bill, [refuseFor(headerReasons(bill.id ? 'fail' : 'top'))])

/** The page on which the user chooses a warehouse to fill. */
const housesOf = (bill: CentreInBill): Omit<HouseEditorOptions<CentreInLine>, 'title' | 'addText'> => ({
  houseOf,
  cell: lineCell(bill),
  canDelete: centreIn.can('delDetail') && !bill.header.fatherId,
  lookup: { title: '仓库检索', find: findHouses(bill.header.rdcDTO?.id) },
})

export async function addLines(bill: CentreInBill): Promise<void> {
  await checkHeader(bill)
  bill.lines = await fillHouse(bill.lines, {
    ...housesOf(bill),
    title: '编辑中心采购入库单明细',
    addText: '添加入库仓库',
    houseLabel,
    picker: (house) => goodsPicker(bill.header, house),
    allowsSame: centreIn.can('inputMultipleDetails'),
  })
}

async function scan(bill: CentreInBill): Promise<void> {
  await checkHeader(bill)
  const { lines } = await editHouses(bill.lines, {
    ...housesOf(bill),
    title: '编辑中心采购入库单明细-扫码',
    addText: '添加仓库',
    offersNewOnly: true,
    fill: (house, held) => scanIntoHouse(house, held, cameraFor(bill.header)),
  })
  bill.lines = lines
}

async function search(bill: CentreInBill): Promise<void> {
  const keyword = ref('')
  bill.lines = await searchLines(bill.lines, {
    cell: lineCell(bill, keyword),
    keyword,
    fields: 'code,name,pinYin,barCode',
    houseOf,
    houseLabel,
    canDelete: centreIn.can('delDetail'),
    disabled: !centreIn.isOpenToUser(bill.header),
    scan: bill.id ? scanFor(bill.header) : undefined,
  })
}

export function contentOf(bill: CentreInBill): ContentDefinition<CentreInHeader, CentreInLine> {
  /** A bill that was not made by hand takes further lines if it has a business type. */
  const takesLines = () =>
    bill.isEditable() && (isHandMade(bill.header) || Boolean(bill.header.businessTypeDTO))

  return {
    tabs: headerTabs(bill),
    states: stateLabels,
    isHeaderOpen: () => isHeaderOpen(bill),
    cell: lineCell(bill),
    houseLabel,
    icons: () => [
      { icon: 'add-o', label: '添加品项', shown: takesLines(), tap: () => addLines(bill) },
      { icon: 'photograph', label: '扫码添加', shown: takesLines(), tap: () => scan(bill) },
      { icon: 'search', label: '搜索品项', tap: () => search(bill) },
    ],
    canDelete: () => centreIn.can('delDetail'),
    remove(line) {
      if (line.father) void showAlert({ message: '非追加品项不能删除' })
      else bill.removeLine(line)
    },
  }
}

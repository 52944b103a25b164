import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { countByBom, viewBoms } from './boms'
import { countByCamera } from './cameraCount'
import { headerTabs } from './headerRows'
import { lineCell } from './lineRules'
import { addGoods } from './pickGoods'
import { viewProductDates } from './productDates'
import { can, type Bill, type Header, type Line } from './record'
import { countByScanner, searchBill } from './searches'
import { countByVoice } from './voice'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(),
  states: () => stateLabels(bill),
  cell: lineCell(bill, { dates: (line) => viewProductDates(bill, line) }),
  icons() {
    const { planId, hasSumBatch } = bill.header
    const isMerged = bill.isEditable() && Boolean(hasSumBatch)
    const isFree = isMerged && !planId
    const hasBoms = isFree && can('bomCheck')
    return [
      {
        icon: 'speak',
        label: '语音盘点',
        shown: bill.isEditable(),
        alwaysOn: true,
        tap: () => countByVoice(bill),
      },
      searchIcon(bill, searchBill),
      { icon: 'addGoods', label: '添加品项', shown: isFree, tap: () => addGoods(bill) },
      {
        icon: 'scanByHandheld',
        label: '红外扫码',
        shown: isMerged && can('scanBarCodesPDA'),
        tap: async () => (bill.lines = await countByScanner(bill)),
      },
      {
        icon: 'scanByCamera',
        label: '扫码',
        shown: isMerged && can('scanBarCodes'),
        tap: async () => (bill.lines = await countByCamera(bill)),
      },
      { icon: 'viewBoms', label: '查看BOM', shown: hasBoms, tap: () => viewBoms(bill) },
      { icon: 'chooseBoms', label: '按BOM盘点', shown: hasBoms, tap: () => countByBom(bill) },
    ]
  },
  canDelete: () => !bill.header.planId,
})

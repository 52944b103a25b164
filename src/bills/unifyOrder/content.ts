import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { runSteps } from '@/bill-common/actions'
import { editAttachments } from '@/bill-common/attachments/attachments'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { switchedDateRow } from '@/bill-common/j4/receipts/receiptRows'
import { manualCodeRow } from '@/bill-common/headerRows'
import { dateRow, show, timeText, type RowTab } from '@/ui/rows/rows'
import { $qyToast } from '@/ui/messages'
import { findGroups } from './acceptance'
import { acceptGroups } from './acceptGroups'
import { saveAtOnce } from './actions'
import { lineCell, searchBill } from './lineRules'
import {
  can,
  dateLabel,
  isAcceptanceClosed,
  isAccepted,
  isClosed,
  isOn,
  type Bill,
  type Header,
  type Line,
  type Right,
} from './record'
import { countReceived, receiveByCamera } from './scans'
import type { ReceivingMode } from './useReceivingMode'

function headerTabs(bill: Bill): RowTab<Header>[] {
  const mayChangeDate = () => isOn('modifyWorkDate')
  return [
    {
      name: '表头',
      rows: [
        show('收货门店', ({ shopDTO }) => shopDTO?.name),
        show('配送中心', ({ rdcDTO }) => rdcDTO?.name),
        show('系统单号', ({ sysbillCode }) => sysbillCode),
        switchedDateRow({
          label: dateLabel(),
          isOn: mayChangeDate,
          isOpen: () => bill.isEditable(),
          invites: () => bill.isEditable() && mayChangeDate(),
        }),
        dateRow({ label: '到货日期', field: 'arriveDate' }),
        show('单据类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
        { kind: 'text', label: '整单备注', field: 'billMemo', placeholder: '请输入整单备注' },
      ],
    },
    {
      name: '更多',
      rows: [
        show('制单人', ({ billEmp }) => billEmp),
        show('制单时间', ({ billDate }) => timeText(billDate)),
        show('审核人', ({ checkEmp }) => checkEmp),
        show('审核日期', ({ checkDate }) => timeText(checkDate)),
        show('订货日期', ({ orderDate }) => timeText(orderDate)),
        show('发货日期', ({ deliverDate }) => timeText(deliverDate)),
        {
          ...show('上传附件', () => ''),
          shown: ({ id }) => Boolean(id),
          alwaysOn: true,
          tap: (header) => editAttachments(bill.id, isClosed(header)),
        },
        manualCodeRow,
      ],
    },
  ]
}

async function accept(bill: Bill, mode: ReceivingMode): Promise<void> {
  const groups = await findGroups(bill.id)
  if (!groups?.length) return $qyToast.fail('该单据没有分组!')
  await acceptGroups(groups, {
    title: bill.header.sysbillCode,
    billId: bill.id,
    disabled: isAcceptanceClosed(bill.header),
    accepted: ({ id }) => Object.assign(bill.lines.find((line) => line.id === id) ?? {}, { checkFlag: '1' }),
  })
  await bill.refresh()
  mode.enter()
}

export function contentOf(bill: Bill, mode: ReceivingMode): ContentDefinition<Header, Line> {
  const mayUse = (right: Right) => bill.isEditable() && can(right)

  /** Counts goods and saves at once, so that no count is lost. */
  async function count(): Promise<void> {
    mode.take(await countReceived(bill, mode))
    await runSteps(bill, saveAtOnce)
  }

  return {
    tabs: headerTabs(bill),
    states: () => stateLabels(bill),
    startsFolded: () => bill.lines.every(isAccepted),
    cell: lineCell(bill, mode, { writeBack: mode.writeBack }),
    lines: mode.lines,
    icons: () => [
      {
        icon: 'scanByCamera',
        label: '扫码入库',
        shown: mayUse('scanBarCodes'),
        tap: async () => mode.take(await receiveByCamera(bill, mode)),
      },
      { icon: 'scanByHandheld', label: '红外扫码', shown: mayUse('scanBarCodesPDA'), tap: count },
      {
        icon: 'accept',
        label: '验收',
        shown: mayUse('checkAndAccept') && isOn('SysOpenAcceptGroup'),
        tap: () => accept(bill, mode),
      },
      {
        icon: 'search',
        label: '搜索品项',
        tap: async () => mode.take(await searchBill(bill, mode)),
      },
    ],
    canDelete: () => !mode.isMerged() && can('delDetail'),
  }
}

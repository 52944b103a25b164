import { $qyStateMiddleware } from '@/core/pure/states'
import { askTo, reload, send, tell, type ActionRow } from '@/bill-common/actions'
import { cloudActions, taxAgreements } from '@/bill-common/cloud/cloudActions'
import { isCheckedOnce } from '@/bill-common/cloud/cloudBill'
import type { LeaveQuestion } from '@/bill-common/useLeaveQuestion'
import { callApi } from '@/server'
import { stockOrderBill4cld, type Bill, type Header } from './family'

const usual = cloudActions(stockOrderBill4cld, { agreements: taxAgreements })

/** Asks even if nothing has changed. */
export const leaving: LeaveQuestion<Bill> = {
  applies: () => true,
  message: '若已修改,请先保存单据<br/>是否关闭页面?',
}

const isSent = $qyStateMiddleware.stateIs('sendStateCld')('send')
/** An order that was sent can neither be sent again nor un-audited. */
const isWaiting = (header: Header) => isCheckedOnce(header) && !isSent(header.ediSendState)

const rows: ActionRow<Bill>[] = [
  usual.remove,
  { text: '复制', type: 'primary', right: 'copy', steps: usual.copySteps },
  usual.giveBack,
  { ...usual.unaudit, shown: isWaiting },
  usual.recheck,
  usual.unRecheck,
  usual.audit,
  usual.submit,
  usual.save,
  {
    text: '发送EDI',
    type: 'info',
    right: 'sendToEDI',
    shown: isWaiting,
    steps: [
      askTo('sendEdi'),
      send((id, data) => callApi('stockOrderBill4cld.sendEdi', id, { data })),
      reload,
      tell('sendEdi'),
    ],
  },
]

export const actions = rows.map((row): ActionRow<Bill> => ({
  ...row,
  shown: (header, bill) => header.history !== '1' && (row.shown?.(header, bill) ?? true),
}))

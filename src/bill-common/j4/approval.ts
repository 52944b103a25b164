import { watch } from 'vue'
import { callApi } from '@/server'
import { fallBackTo } from '@/ui/messages'
import type { BillLine } from '../lines'
import { show, type Row } from '@/ui/rows/rows'
import { untilAnswered } from '../untilAnswered'
import type { BillEditor } from '../useBillEditor'
import type { J4Header } from './j4Header'

/** The approval of a type of bills: its number on the server, and whether this server has approvals switched on. */
export interface Approval {
  billType: number
  isOn: () => boolean
  /** Returns true where every bill needs an approval, so that the server isn't asked. */
  isSure?: () => boolean
  /** Asks the server without naming the bill's organisation. */
  ofAnyShop?: boolean
  /** The suffix of this family's approval operations, after names such as "submitStoreBill". */
  ending?: string
}

/** The part of a bill that the rows below read. */
type Asked = Pick<BillEditor<J4Header, BillLine>, 'needsApproval'>

/** The server refuses the question about bills that need no approval. */
const asksForApproval = (
  billType: number,
  { businessTypeDTO, shopDTO }: J4Header,
  loading: boolean,
): Promise<boolean> =>
  callApi('j4common.checkUseApprovalByBill', {
    loading,
    data: { billType, storeBillTypeId: businessTypeDTO?.id ?? '', shopId: shopDTO?.id },
  }).then(() => true)

/** After so many lost answers in a row, the server seems unable to answer. */
const MOST_LOST = 3

/**
 * Keeps `bill.needsApproval` up to date. Only the server knows whether a stored bill needs an approval, and
 * the answer depends on the bill's type, so it is asked after each reading. A bill that once needed one keeps
 * its approval buttons.
 *
 * While answers are lost, the bill counts as one that needs an approval, so that no audit passes it by. After
 * `MOST_LOST` of them, both the audit and the submission are offered, or else bills would be stuck.
 */
export function followApproval<Header extends J4Header, Line extends BillLine>(
  bill: BillEditor<Header, Line>,
  { billType, isSure, ofAnyShop }: Approval,
): void {
  bill.needsApproval = undefined
  let neededOne = false
  /** Lost answers in a row. */
  let losses = 0
  watch(
    () => bill.readings,
    async (_reading, _before, onCleanup) => {
      const asked = { ...bill.header, ...(ofAnyShop && { shopDTO: undefined }) }
      const ask = () => asksForApproval(billType, asked, !losses)
      const lost = () => {
        losses++
        bill.needsApproval = neededOne || losses < MOST_LOST || 'unknown'
      }
      const needsIt = isSure?.() || (await untilAnswered(ask, onCleanup, lost).catch(fallBackTo(false)))
      if (needsIt === undefined) return
      losses = 0
      neededOne ||= needsIt
      bill.needsApproval = neededOne
    },
  )
}

/** The reason why an approver refused the bill. */
export const refusalRow = (bill: Asked): Row<J4Header> => ({
  ...show<J4Header>('拒绝原因', ({ refuseReason }) => refuseReason),
  shown: ({ refuseReason }) => Boolean(bill.needsApproval && refuseReason),
})

/** The role whose turn it is to approve, and the reason of a refusal. */
export const approvalTurnRows = (bill: Asked): Row<J4Header>[] => [
  refusalRow(bill),
  {
    ...show<J4Header>('当前审批角色', ({ progressRoleName }) => progressRoleName),
    shown: () => Boolean(bill.needsApproval),
  },
]

/** The rows of `approvalTurnRows`, and who approved an audited bill. */
export const approvalHeaderRows = (bill: Asked): Row<J4Header>[] => [
  ...approvalTurnRows(bill),
  {
    ...show<J4Header>('审批流程', ({ progressEmpsName }) => progressEmpsName),
    shown: ({ billState }) => Boolean(bill.needsApproval) && billState === 1,
  },
]

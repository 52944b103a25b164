import { ref, watch } from 'vue'
import type { ActionRow } from '../actions'
import type { BillLine } from '../lines'
import { show, type Row } from '../rows/rows'
import type { BillEditor } from '../useBillEditor'
import { asksForApproval, type J4Family } from './j4Family'
import type { J4Header } from './j4Header'
import { useJ4Bill } from './useJ4Bill'

/**
 * The bill of a details screen that may need an approval. Whether it does only the server knows; until it
 * has said so, no button is offered.
 */
export function useApprovedBill<Header extends J4Header, Line extends BillLine>(
  family: J4Family<Header, Line>,
  actions: (applies: () => boolean) => readonly ActionRow<BillEditor<Header, Line>>[],
) {
  const isNeeded = ref<boolean>()
  const applies = () => isNeeded.value === true
  const rows = actions(applies).map((row) => ({
    ...row,
    shown: (header: Header) => isNeeded.value !== undefined && (row.shown?.(header) ?? true),
  }))
  const { bill, buttons } = useJ4Bill(family, rows)

  // The type that each reading of the bill brings decides about the approval. A bill that has needed one keeps
  // its approval buttons.
  watch(
    () => bill.readings,
    async () => {
      const { header } = bill
      const { billType = 0, isSure, ofAnyShop } = family.approval ?? {}
      const asked = ofAnyShop ? { ...header, shopDTO: undefined } : header
      const needsIt = isSure?.() || (await asksForApproval(billType, asked))
      isNeeded.value ||= needsIt
    },
  )
  return { bill, buttons, applies }
}

/** Why somebody has refused the bill. */
export const refusalRow = (applies: () => boolean): Row<J4Header> => ({
  ...show<J4Header>('拒绝原因', ({ refuseReason }) => refuseReason),
  shown: ({ refuseReason }) => applies() && Boolean(refuseReason),
})

/** Whose turn it is, and why somebody has refused. */
export const approvalTurnRows = (applies: () => boolean): Row<J4Header>[] => [
  refusalRow(applies),
  { ...show<J4Header>('当前审批角色', ({ progressRoleName }) => progressRoleName), shown: applies },
]

/** The same, and who has approved an audited bill. */
export const approvalHeaderRows = (applies: () => boolean): Row<J4Header>[] => [
  ...approvalTurnRows(applies),
  {
    ...show<J4Header>('审批流程', ({ progressEmpsName }) => progressEmpsName),
    shown: ({ billState }) => applies() && billState === 1,
  },
]

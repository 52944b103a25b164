import { watch } from 'vue'
import { callApi } from '@/server'
import { fallBackTo } from '@/ui/messages'
import type { BillLine } from '../lines'
import { show, type Row } from '../rows/rows'
import type { BillEditor } from '../useBillEditor'
import type { J4Header } from './j4Header'

/** For bills that can need an approval: their type, and whether this server's approval is switched on. */
export interface Approval {
  billType: number
  isOn: () => boolean
  /** The server isn't asked whether a bill needs it. */
  isSure?: () => boolean
  /** It is asked about all organisations. */
  ofAnyShop?: boolean
  /** Stands behind the usual names of the orders to submit, withdraw, agree and refuse. */
  ending?: string
}

/** What the rows below have to know of a bill. */
type Asked = Pick<BillEditor<J4Header, BillLine>, 'needsApproval'>

const asksForApproval = (billType: number, { businessTypeDTO, shopDTO }: J4Header): Promise<boolean> =>
  callApi('j4common.checkUseApprovalByBill', {
    data: { billType, storeBillTypeId: businessTypeDTO?.id ?? '', shopId: shopDTO?.id },
  })
    .then(() => true)
    .catch(fallBackTo(false))

/**
 * Whether a stored bill needs an approval only the server knows, by the type that each reading of the bill brings. One
 * that has needed it keeps its approval buttons.
 */
export function followApproval<Header extends J4Header, Line extends BillLine>(
  bill: BillEditor<Header, Line>,
  { billType, isSure, ofAnyShop }: Approval,
): void {
  bill.needsApproval = undefined
  watch(
    () => bill.readings,
    async () => {
      const asked = ofAnyShop ? { ...bill.header, shopDTO: undefined } : bill.header
      const needsIt = isSure?.() || (await asksForApproval(billType, asked))
      bill.needsApproval ||= needsIt
    },
  )
}

/** Why somebody has refused the bill. */
export const refusalRow = (bill: Asked): Row<J4Header> => ({
  ...show<J4Header>('拒绝原因', ({ refuseReason }) => refuseReason),
  shown: ({ refuseReason }) => Boolean(bill.needsApproval && refuseReason),
})

/** Whose turn it is, and why somebody has refused. */
export const approvalTurnRows = (bill: Asked): Row<J4Header>[] => [
  refusalRow(bill),
  {
    ...show<J4Header>('当前审批角色', ({ progressRoleName }) => progressRoleName),
    shown: () => Boolean(bill.needsApproval),
  },
]

/** The same, and who has approved an audited bill. */
export const approvalHeaderRows = (bill: Asked): Row<J4Header>[] => [
  ...approvalTurnRows(bill),
  {
    ...show<J4Header>('审批流程', ({ progressEmpsName }) => progressEmpsName),
    shown: ({ billState }) => Boolean(bill.needsApproval) && billState === 1,
  },
]

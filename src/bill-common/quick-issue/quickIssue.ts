import { callApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'
import { makeOnce } from '../makeOnce'
import type { LookupPaging } from '@/ui/popups/lookUp'

export interface Department {
  id: string
  name: string
}

interface IssueAnswer {
  message?: string
}

/** How much of the goods has been issued: 0 none, 1 some, 2 all. */
interface Issued {
  receiveState?: number
}

interface IssuedBill {
  id: string
  header: Issued
  lines: readonly (BillLine & Issued)[]
  lookAgain(terms: { decidedAt: number }): Promise<void>
  family: { read(id: string): Promise<(Issued & { details?: (BillLine & Issued)[] | null }) | undefined> }
}

export interface IssueOrder {
  detailIds: string[]
  departmentId: string
}

export interface QuickIssue<Line extends BillLine> {
  /** The organisation that the departments belong to. */
  shopId?: string
  houseOf: (line: Line) => House | null | undefined
  cell: CellDefinition<Line>
  /** Has the server issue the lines to the department, and returns its message. */
  issue(order: IssueOrder): Promise<IssueAnswer>
}

export const findDepartments = (
  id: string | undefined,
  keyword: string | null,
  paging: LookupPaging,
): Promise<Department[]> =>
  callApi<{ departmentDTOData?: Department[] }>(
    'j4common.getDepartment',
    { id },
    {
      data: { ...paging, ...(keyword && { keyword }) },
    },
  ).then(({ departmentDTOData }) => departmentDTOData ?? [])

/**
 * Issues goods once only. If others have issued some since the page was opened, the user sees that first. After a
 * lost answer, the bill on the server tells whether the goods were issued.
 */
export const issueOnce = (
  { id, header, lines, family, lookAgain }: IssuedBill,
  order: IssueOrder,
  send: (order: IssueOrder) => Promise<IssueAnswer>,
): Promise<IssueAnswer> =>
  makeOnce(`quickIssue/${id}`, order, {
    async send(sent) {
      await lookAgain({ decidedAt: Date.now() })
      return send(sent)
    },
    async find({ detailIds }) {
      const statesOf = (bill: Issued, held: readonly (BillLine & Issued)[]) =>
        [bill, ...held.filter((line) => detailIds.includes(line.id ?? ''))].map(
          ({ receiveState }) => receiveState || 0,
        )
      const before = statesOf(header, lines)
      const stored = await family.read(id)
      const now = statesOf(stored ?? {}, stored?.details ?? [])
      if (now.some((state, index) => state !== before[index])) return { message: '领用成功' }
      // Partly issued goods have the same state before and after, and some bills have no such state.
      if (before.some(Boolean) || stored?.receiveState === undefined)
        await showConfirm({ message: '上次领用可能已经成功，确定要再次领用吗？' })
      return undefined
    },
  })

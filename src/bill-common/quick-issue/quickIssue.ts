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

type IssuedLine = BillLine & Issued

interface IssuedBill {
  id: string
  lines: readonly IssuedLine[]
  lookAgain(terms: { decidedAt: number }): Promise<void>
  family: { read(id: string): Promise<Issued & { details?: IssuedLine[] | null }> }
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

const statesOf = (lines: readonly IssuedLine[], { detailIds }: IssueOrder) =>
  detailIds.map((id) => lines.find((line) => line.id === id)?.receiveState)

/**
 * Issues goods once only. If others have issued some since the page was opened, the user sees that first. After a
 * lost answer, the ordered lines on the server tell whether they were issued: all are, or none.
 */
export const issueOnce = (
  bill: IssuedBill,
  order: IssueOrder,
  send: (order: IssueOrder) => Promise<IssueAnswer>,
): Promise<IssueAnswer> =>
  makeOnce(`quickIssue/${bill.id}`, order, {
    async look() {
      await bill.lookAgain({ decidedAt: Date.now() })
      return statesOf(bill.lines, order)
    },
    send,
    async find(sent, before) {
      const { receiveState, details } = await bill.family.read(bill.id)
      const now = statesOf(details ?? [], sent)
      if (receiveState === 0 || now.includes(0)) return undefined
      if (now.every(Boolean) && !before.some(Boolean)) return { message: '领用成功' }
      // Partly issued goods may have the same state before and after, and some bills have no such state.
      await showConfirm({ message: '上次领用可能已经成功，确定要再次领用吗？' })
      return undefined
    },
  })

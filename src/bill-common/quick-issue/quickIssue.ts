import { callApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'
import { askIfOwn, makeOnce } from '../makeOnce'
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
  lines: readonly (BillLine & Issued)[]
  lookAgain(terms: { decidedAt: number }): Promise<void>
  family: { read(id: string): Promise<Issued & { details?: (BillLine & Issued)[] | null }> }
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
 * lost answer, the ordered lines on the server tell whether they may have been issued: all are, or none.
 */
export const issueOnce = (
  bill: IssuedBill,
  order: IssueOrder,
  send: (order: IssueOrder) => Promise<IssueAnswer>,
): Promise<IssueAnswer> =>
  makeOnce(`quickIssue/${bill.id}`, order, {
    isSame: ({ detailIds }) => detailIds.some((id) => order.detailIds.includes(id)),
    async look() {
      await bill.lookAgain({ decidedAt: Date.now() })
      return new Map(bill.lines.map(({ id, receiveState }) => [id, receiveState]))
    },
    send,
    async find({ detailIds }, before) {
      const { receiveState, details } = await bill.family.read(bill.id)
      const lines = (details ?? []).filter(({ id = '' }) => detailIds.includes(id))
      if (receiveState === 0 || lines.some((line) => line.receiveState === 0)) return undefined
      if (lines.some((line) => line.receiveState !== before.get(line.id))) {
        const isOwn = await askIfOwn('所选品项已有领用，是刚才提交的吗?')
        return isOwn ? { message: '领用成功' } : undefined
      }
      // The states prove nothing: the goods had been issued before, or this kind of bills has none.
      await showConfirm({ message: '上次领用可能已经成功，确定要再次领用吗？' })
      return undefined
    },
  })

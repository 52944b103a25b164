import { $qyApi } from '@/server'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'
import type { LookupPaging } from '../popups/lookUp'

export interface Department {
  id: string
  name: string
}

export interface QuickIssue<Line extends BillLine> {
  /** The organisation that the departments belong to. */
  shopId?: string
  houseOf: (line: Line) => House | null | undefined
  cell: CellDefinition<Line>
  /** Has the server issue the lines to the department. Its message is shown. */
  issue(order: { detailIds: string[]; departmentId: string }): PromiseLike<{ message?: string }>
}

export const findDepartments = (
  id: string | undefined,
  keyword: string | null,
  paging: LookupPaging,
): PromiseLike<Department[]> =>
  $qyApi<{ departmentDTOData?: Department[] }>('j4common.getDepartment', { id })({
    data: { ...paging, ...(keyword && { keyword }) },
  }).then(({ departmentDTOData }) => departmentDTOData ?? [])

import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import type { House, LineUnit } from '@/bill-common/lines'
import type { Lookup, LookupPaging } from '@/ui/popups/lookUp'
import { callApi, userUrl } from '@/server'
import type { Header, Line } from './record'

export const findDepartments = (keyword: string | null, { shopDTO }: Header, paging: LookupPaging) =>
  callApi<{ departmentDTOData?: Named[] }>('j4common.getDepartment', shopDTO, {
    data: { keyword, ...paging },
  }).then(({ departmentDTOData = [] }) => departmentDTOData)

export const findEmployees = (
  keyword: string | null,
  { shopDTO }: Header,
  paging: LookupPaging,
): Promise<Named[]> =>
  findEntries('employeeDTOData', userUrl(`/employee/report/${shopDTO?.id}`), { ...paging, keyword })

export const findBillTypes = businessTypesOf({ m: 'list4DepartmentReceiveBillEdit' })

export const findSubjects = (keyword: string | null): Promise<Named[]> =>
  findEntries('subjectData', userUrl('/subject'), { keyword })

/** Looks up the warehouses from which the bill's organisation issues goods. */
export const housesOf = ({ shopDTO }: Header, paged = false): Lookup<House> => ({
  title: paged ? '请选择仓库' : '仓库检索',
  find: (keyword, paging) =>
    callApi<{ shops?: House[] }>('departmentReceive.getHouses4DepartmentBill', shopDTO?.id ?? '', {
      data: { keyword, ...(paged && paging) },
    }).then(({ shops = [] }) => shops),
})

/** Finds the units in which goods can be issued. */
export const findIssueUnits = (line: Line, { shopDTO }: Header): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`), {
    type: 3,
    unitLimit: true,
    shopId: shopDTO?.id,
  })

import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { findShops } from '@/bill-common/j4/lookups'
import { approvalHeaderRows } from '@/bill-common/j4/approval'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type RowTab } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { runAction } from '@/ui/messages'
import { findBillTypes, findDepartments, findEmployees, findSubjects } from './lookups'
import { isOn, isQuick, type Bill, type Header } from './record'

/** Presets the user as the issuing person, and the department if the organisation has just one. */
export async function presetPeople(header: Header): Promise<void> {
  const { loginerId, loginerName } = store.loginer
  const { shopDTO } = header
  Object.assign(header, { employeeDTO: { id: loginerId, name: loginerName }, departmentDTO: {} })
  const [only, another] = await findDepartments(null, header, { start: 0, size: 2 })
  if (only && !another && header.shopDTO?.id === shopDTO?.id && !header.departmentDTO?.id) {
    header.departmentDTO = only
  }
}

const needsShop = ({ shopDTO }: Header) => !shopDTO?.id && '请先选择出库机构!'

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '出库机构',
        field: 'shopDTO',
        title: '请选择出库机构',
        disabled: isQuick,
        find: findShops,
        before: clearAfter(bill, 'shopDTO', '更换出库机构清空明细,是否继续?'),
        after: (header) => void runAction(() => presetPeople(header)),
      }),
      lookupRow({
        label: '部门',
        field: 'departmentDTO',
        title: '请选择部门',
        disabled: isQuick,
        refusal: needsShop,
        find: findDepartments,
        before: clearAfter(bill, 'departmentDTO', '更换部门清空明细,是否继续?'),
      }),
      dateRow({ label: '业务日期', field: 'businessDate', disabled: isQuick }),
      manualCodeRow,
      lookupRow({
        label: '业务人',
        field: 'employeeDTO',
        title: '请选择业务人',
        clearable: true,
        disabled: isQuick,
        refusal: needsShop,
        find: findEmployees,
      }),
      lookupRow({
        label: '科目',
        field: 'subjectDTO',
        title: '科目检索',
        clearable: true,
        shown: () => isOn('viewSubject'),
        disabled: isQuick,
        find: findSubjects,
      }),
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      { ...memoRow, disabled: isQuick },
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        disabled: isQuick,
        find: findBillTypes,
      }),
      ...approvalHeaderRows(bill),
    ],
  },
]

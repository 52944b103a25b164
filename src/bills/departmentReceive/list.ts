import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import {
  approvalHouseRow,
  approvalRows,
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  presetApprovalHouses,
  recheckTabOpenFirst,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { store } from '@/core/state/store'
import { callApi, userUrl } from '@/server'
import { departmentReceive } from './family'
import { can, type Header, type Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  sumOutMoney?: number
  detailCount?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(departmentReceive, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [businessPeriod()],
    rows: [
      shopRow('机构', 'shopId', '出库机构检索'),
      houseRow('出库仓库', 'outHouseId', { shop: 'shopId', refusal: '请选择机构!' }),
      approvalHouseRow(() => store.systemParams.departmentBillApprovalHouse === 1),
      entryRow('部门', 'departmentId', '部门检索', {
        find: (keyword, { shopId }, paging) =>
          findEntries('departmentDTOData', userUrl('/department/report'), {
            ...paging,
            keyword,
            ...(shopId?.id ? { id: shopId.id } : { selAll: 'on' }),
          }),
      }),
      goodsRow,
      ...approvalRows(departmentReceive),
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: (keyword, _form, paging) =>
          callApi<{ businessTypes?: Named[] }>('j4common.getBusinessTypes', {
            data: { paged: true, m: 'list4DepartmentReceiveBillEdit', keyword, ...paging },
          }).then(({ businessTypes = [] }) => businessTypes),
      }),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  presetFilters: presetApprovalHouses,
  canAdd: () => can('add') && can('editAmount') && can('editMainBill'),
  batch: [auditTicked(departmentReceive)],
})

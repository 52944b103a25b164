import type { BatchAction, BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  shopRow,
  shopsOf,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { openPopup } from '@/ui/popups/popups'
import type { ListedReturn, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import BatchImportPage from './BatchImportPage.vue'
import { uniformDistributionRtnBill } from './family'
import { findTypes } from './headerRows'
import type { Header } from './record'
import { $qyToast } from '@/ui/messages'

type Listed = ListedReturn<Header>

/** Available in batch mode, too. */
const importAll: BatchAction<Listed> = {
  text: '合批导入',
  right: 'combinedBatchImport',
  async run({ reload }) {
    const message: string = await openPopup(BatchImportPage, {})
    await reload()
    await $qyToast.success(message)
  },
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, ReturnLine, Listed>(uniformDistributionRtnBill, {
    tabs: [auditTab],
    periods: [businessPeriod()],
    rows: [
      shopRow('配送中心', 'rdcId', '配送中心检索', { find: shopsOf(1) }),
      shopRow('退货机构', 'shopId', '退货机构检索', { find: shopsOf(0) }),
      houseRow('退货仓库', 'houseId', { shop: 'shopId', refusal: '请选择机构!', title: '退货仓库检索' }),
      goodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findTypes }),
      numberRow,
    ],
  }),
  buttons: [importAll],
  batch: [auditTicked(uniformDistributionRtnBill), importAll],
})

import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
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
  shopRow,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { findPurchasers } from '@/bill-common/j4/lookups'
import { store } from '@/core/state/store'
import { stockApply } from './family'
import { dateLabel, findApplyTypes } from './headerRows'
import { assignStates, shopLabel, type Header, type Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  reCheckState?: number
  /** `money` is without tax, `taxMoney` with tax. */
  money?: number
  taxMoney?: number
  detailCount?: number
  sumAmount?: number
  houseName?: string
}

const isSet = (param: string) => () => store.systemParams[param] === 1

const usualList = () =>
  j4List<Header, Line, Listed>(stockApply, {
    tabs: [
      auditTab,
      stateTab(
        '分派状态',
        'assignState',
        assignStates.map((name, code) => ({ id: String(code), name })),
      ),
    ],
    periods: [businessPeriod(dateLabel())],
    rows: [
      shopRow(shopLabel(), 'shopId', `${shopLabel()}检索`),
      houseRow('仓库', 'houseId', { shop: 'shopId', refusal: `请先选择${shopLabel()}!` }),
      approvalHouseRow(isSet('stockApplyApprovalHouse')),
      goodsRow,
      ...approvalRows(stockApply),
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findApplyTypes }),
      entryRow('采购人', 'stockEmpId', '采购人检索', {
        clearable: true,
        find: (keyword) => findPurchasers(keyword),
      }),
      choiceRow({
        label: '复审状态',
        field: 'reCheckState',
        title: '复审状态',
        choices: () => [
          { id: '0', name: '未复审' },
          { id: '1', name: '已复审' },
        ],
      }),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  })

export const listDefinition = (): BillListDefinition<Listed, J4Form> => {
  const { filter, ...usual } = usualList()
  return {
    ...usual,
    // Opened from the to-do list, the filter has no `reCheckState`, but the server requires the field.
    filter: { ...filter, body: (form) => ({ reCheckState: null, ...filter.body(form) }) },
    presetFilters: presetApprovalHouses,
    showsAudited: true,
    batch: [
      auditTicked(stockApply),
      auditTicked(stockApply, {
        text: '复审',
        m: 'batchReCheck',
        right: 'reCheck',
        question: '确定要复审所选单据?',
      }),
      auditTicked(stockApply, {
        text: '取消复审',
        type: 'danger',
        m: 'unBatchRecheck',
        right: 'unReCheck',
        question: '确定要取消复审所选单据?',
      }),
    ],
  }
}

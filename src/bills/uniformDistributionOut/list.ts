import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { choiceRow } from '@/bill-common/bill-list/filterRows'
import {
  auditTab,
  businessPeriod,
  entryRow,
  houseRow,
  j4List,
  numberRow,
  orderGoodsRow,
  recheckTabOpenFirst,
  shopRow,
  shopsOf,
  type J4Form,
  type PeriodRules,
} from '@/bill-common/j4/j4List'
import { auditTickedWarned } from '@/bill-common/j4/warnedAudit'
import { compareDateRange, getCustomAssignDate, setDate } from '@/core/pure/dates'
import { orderFilterDate, orderFilterRangeDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import { distribution } from './family'
import { dateLabel, findTypes, hasSupplements } from './headerRows'
import { isOn, type DistributionHeader, type DistributionLine } from './record'

export interface ListedDistribution extends DistributionHeader {
  id: string
  checked?: boolean
  detailCount?: number
  sumSendMoney?: number
  sumAmount?: number
  inHouseName?: string
}

/** Two customers look at a few days: by how many one end of the period follows the other, and how many it may have. */
const fewDays: Partial<Record<string, { shift: number; longest: number }>> = {
  ED_JUNIPER: { shift: 6, longest: 7 },
  ED_KALMIA: { shift: 2, longest: 3 },
}

const days = () => fewDays[store.systemParams.customVersion ?? '']
const movedBy = (date: string, shift: number, time: string) =>
  `${setDate(getCustomAssignDate(date, shift))} ${time}`

export const shipmentDates: PeriodRules = {
  startFor(end = '') {
    const few = days()
    return few ? movedBy(end, -few.shift, '00:00') : orderFilterStartDate(end || undefined)
  },
  endFor(begin) {
    const few = days()
    return few ? movedBy(begin, few.shift, '23:59') : orderFilterDate(begin)
  },
  holds(begin, end) {
    const few = days()
    return few ? compareDateRange(begin, end, few.longest) : orderFilterRangeDate(begin, end)
  },
}

export const distributionList = (): BillListDefinition<ListedDistribution, J4Form> => ({
  ...j4List<DistributionHeader, DistributionLine, ListedDistribution>(distribution, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [
      businessPeriod(dateLabel(), shipmentDates),
      { label: '到货日期', begin: 'arriveDateStart', end: 'arriveDateEnd', isBlank: true },
    ],
    rows: [
      shopRow('配送中心', 'rdcId', '配送中心检索', { find: shopsOf(1) }),
      shopRow('门店', 'inShopId', '门店检索', { find: shopsOf(0) }),
      houseRow('仓库', 'houseId', { shop: 'inShopId', refusal: '请先选择门店!' }),
      orderGoodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', {
        shown: () => isOn('seeBillType'),
        clearable: true,
        find: findTypes('list4DistributionOutListBill'),
      }),
      choiceRow<J4Form>({
        label: '补单状态',
        field: 'openSupplement',
        title: '补单状态检索',
        shown: hasSupplements,
        choices: () => [
          { id: '0', name: '非补单' },
          { id: '1', name: '补单' },
        ],
      }),
      numberRow,
    ],
  }),
  batch: [auditTickedWarned(distribution)],
})

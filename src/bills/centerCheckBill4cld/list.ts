import { answerOf } from '@/bill-common/answerOf'
import { goodsRow, numberRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition, ListFilter } from '@/bill-common/bill-list/useBillList'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { batchAudit } from '@/bill-common/cloud/batchAudit'
import {
  centreRow,
  cloudList,
  dateRefusal,
  dateRows,
  emptyFilter,
  filterBody,
  houseRow,
  openPeriod,
  type CloudFilter,
  type Listed,
} from '@/bill-common/cloud/cloudList'
import type { Named } from '@/bill-common/family'
import { lookupRow } from '@/bill-common/rows/rows'
import { $qyApi } from '@/server'
import { centerCheckBill4cld, type StockCountHeader } from './family'
import { findBusinessTypes } from './headerRows'
import { unscannedRule } from './params'

interface Filter extends CloudFilter {
  house?: Named
  billType?: Named
}

/** The filter of counts, and of the bills that are made of their differences: these have other names for a place. */
export const placeFilter = (names: { centre: string; house: string }): ListFilter<Filter> => ({
  rows: [
    ...dateRows,
    centreRow((form) => Object.assign(form, { house: undefined, goods: undefined })),
    houseRow<Filter>('盘点仓库', 'house', '请先选择配送中心!', (form) => (form.goods = undefined)),
    goodsRow,
    lookupRow({
      label: '业务类型',
      field: 'billType',
      title: '单据类型检索',
      placeholder: '请选择',
      clearable: true,
      find: findBusinessTypes,
    }),
    numberRow,
  ],
  reset: () => ({ ...emptyFilter(), house: undefined, billType: undefined }),
  refusal: dateRefusal,
  body(form) {
    const { rdcId, ...fields } = filterBody(form)
    return {
      ...fields,
      [names.centre]: rdcId,
      [names.house]: form.house?.id,
      // A type that was taken back is none on purpose.
      businessType: form.billType && (form.billType.id ?? null),
    }
  },
})

interface Answer {
  message?: string
}

async function auditAll(ids: string[]): Promise<Answer> {
  const rule = unscannedRule()
  const choice = rule === '0' ? await chooseUnscanned(rule) : undefined
  return answerOf($qyApi<Answer>('centerCheckBill4cld.checkMulity', choice)({ data: { ids: ids.join() } }))
}

export const stockCountList: BillListDefinition<Listed<StockCountHeader>, Filter> = {
  ...cloudList(centerCheckBill4cld),
  unfiltered: openPeriod,
  tabs: [
    { type: 'checkAndRecheckStateSingle', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'weightStateCld', initial: null, body: ({ id }) => ({ weightState: id }) },
  ],
  batch: [
    batchAudit(centerCheckBill4cld, { question: '确定要审核已选择单据吗?', send: auditAll, keepsList: true }),
  ],
  filter: placeFilter({ centre: 'rdcId', house: 'houseId' }),
}

import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { auditTicked } from '@/bill-common/cloud/auditTicked'
import { cloudList, openPeriod, type Listed } from '@/bill-common/cloud/cloudList'
import { countFilter, type CountFilter } from '@/bill-common/cloud/counts/countFilter'
import { callApi } from '@/server'
import { centerCheckBill4cld, type Header } from './family'
import { unscannedRule } from './params'

interface Answer {
  message?: string
}

async function prepareAudit() {
  const rule = unscannedRule()
  const choice = rule === '0' ? await chooseUnscanned(rule) : undefined
  return (ids: string[]) =>
    callApi<Answer>('centerCheckBill4cld.checkMulity', choice, { data: { ids: ids.join() } })
}

export const listDefinition: BillListDefinition<Listed<Header>, CountFilter> = {
  ...cloudList(centerCheckBill4cld),
  unfiltered: openPeriod,
  tabs: [
    { type: 'checkAndRecheckStateSingle', initial: '0', body: ({ id }) => ({ billStateFlag: id }) },
    { type: 'weightStateCld', initial: null, body: ({ id }) => ({ weightState: id }) },
  ],
  batch: [
    auditTicked(centerCheckBill4cld, {
      question: '确定要审核已选择单据吗?',
      prepare: prepareAudit,
      keepsList: true,
    }),
  ],
  filter: countFilter({ centre: 'rdcId', house: 'houseId' }),
}

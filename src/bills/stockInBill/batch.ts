import { billFamilies } from '@/core/pure/billFamilies'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { evaluateTicked } from '@/bill-common/evaluation/deliveries'
import { batchQuestion } from '@/bill-common/j4/freeGoods'
import { isUnaudited } from '@/bill-common/j4/j4Header'
import { auditTicked } from '@/bill-common/j4/j4List'
import { callApi, refusalOfCheck } from '@/server'
import { showConfirm, Stopped } from '@/ui/messages'
import { askAboutDelay } from './audit'
import { stockInBill } from './family'
import type { Listed } from './list'

/** Asks before bills with another date than today are audited. */
async function askAboutDates(billIds: string): Promise<void> {
  if (!$qySysAuth('shopStockInBill.checkNotWorkDate')) return
  const refusal = await callApi('stockInBill.getCheckNotWorkDate', { data: { billIds } }).then(
    () => undefined,
    refusalOfCheck,
  )
  if (refusal?.message) await showConfirm({ message: `${refusal.message}，是否继续审核？` })
}

/** Asks before bills with goods received late are audited. A refused check ends the audit without a message. */
async function askAboutDelays(billIds: string): Promise<void> {
  const rule = await callApi('stockInBill.getCheckOverTime', { data: { billIds } }).catch(
    async (failure: unknown) => {
      await refusalOfCheck(failure)
      throw new Stopped()
    },
  )
  await askAboutDelay(rule)
}

export const batchActions = [
  auditTicked<Listed>(stockInBill, {
    // The server refuses all bills if one of them is audited.
    among: isUnaudited,
    async before(ids) {
      const billIds = ids.join(',')
      await askAboutDates(billIds)
      await askAboutDelays(billIds)
    },
    question: batchQuestion({
      resource: billFamilies.stockInBill.resource,
      isOn: () => Boolean(store.systemParams.sysStockInPriceIsZeroPrompt),
      message: '存在非赠品价格为0的单据，是否继续审核?',
    }),
    reloadsRefused: true,
    tell: (message) => showConfirm({ message }),
  }),
  evaluateTicked<Listed>({ billType: '20' }, () => store.systemParams.sysSupplierEvaluate !== 0),
]

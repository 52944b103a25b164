import { billFamilies } from '@/core/pure/billFamilies'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { evaluateTicked } from '@/bill-common/evaluation/deliveries'
import { batchQuestion } from '@/bill-common/j4/freeGoods'
import { auditTicked } from '@/bill-common/j4/j4List'
import { callApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import { refusalOf } from '@/core/pure/envelope'
import { askAboutDelay } from './audit'
import { stockInBill } from './family'
import type { Listed } from './list'

/** Asks before bills with another date than today are audited. */
async function askAboutDates(billIds: string): Promise<void> {
  if (!$qySysAuth('shopStockInBill.checkNotWorkDate')) return
  const message = await callApi('stockInBill.getCheckNotWorkDate', { data: { billIds } })
    .then(() => undefined)
    .catch((failure: unknown) => refusalOf(failure).message)
  if (message) await showConfirm({ message: `${message}，是否继续审核？` })
}

export const batchActions = [
  auditTicked<Listed>(stockInBill, {
    async before(ids) {
      const billIds = ids.join(',')
      await askAboutDates(billIds)
      await askAboutDelay(await callApi('stockInBill.getCheckOverTime', { data: { billIds } }))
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

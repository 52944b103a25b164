import type { ErrorRecord } from '@/core/pure/envelope'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { answerOf } from '@/bill-common/answerOf'
import type { BatchAction, BatchList } from '@/bill-common/bill-list/useBillList'
import { evaluate } from '@/bill-common/evaluation/evaluate'
import { $qyApi, $qyHttp, shopUrl } from '@/server'
import { showAlert, showConfirm } from '@/ui/messages'
import { askAboutDelay } from './audit'
import type { ListedStockIn } from './list'
import { BILL_TYPE } from './record'

const idsOf = ({ ticked }: BatchList<ListedStockIn>) => ticked().map(({ id }) => id)

/** The server refuses bills of another day than today; the user may go on. */
async function askAboutDates(billIds: string): Promise<void> {
  if (!$qySysAuth('shopStockInBill.checkNotWorkDate')) return
  const message = await $qyApi('stockInBill.getCheckNotWorkDate')({ data: { billIds } })
    .then(() => undefined)
    .catch((failure: ErrorRecord) => failure.message)
  if (message) await showConfirm({ message: `${message}，是否继续审核？` })
}

/** Names the bills that hold goods without a price; the empty text when there are none. */
async function findFreeBills(billIds: string): Promise<string> {
  if (!store.systemParams.sysStockInPriceIsZeroPrompt) return ''
  const answer = await $qyHttp.requestGet<unknown>({
    url: shopUrl('/stockinbills'),
    data: { m: 'getBill4MoneyIsZero', billIds },
  })
  const isList = typeof answer === 'string' || Array.isArray(answer)
  return isList ? String(answer) : Object.values(answer ?? {}).join(',')
}

export const auditTicked: BatchAction<ListedStockIn> = {
  text: '批量审核',
  right: 'check',
  async run(list) {
    const ids = idsOf(list)
    if (!ids.length) return
    const billIds = ids.join(',')
    await askAboutDates(billIds)
    await askAboutDelay(await $qyApi('stockInBill.getCheckOverTime')({ data: { billIds } }))
    const free = await findFreeBills(billIds)
    await showConfirm({
      message: free ? `存在非赠品价格为0的单据，是否继续审核?${free}` : '确定要审核所选单据?',
    })

    const { message = '' } = await $qyHttp
      .requestPut<{ message?: string }>({
        url: shopUrl(`/stockinbills/users/${store.loginer.loginerId}`),
        query: { m: 'batchCheck' },
        data: ids,
      })
      .catch((failure: unknown) => {
        void list.reload()
        throw failure
      })
    list.endSelecting()
    await list.reload()
    await showConfirm({ message })
  },
}

interface Evaluated {
  shop?: string
  supplier?: string
}

export const evaluateTicked: BatchAction<ListedStockIn> = {
  text: '批量评价',
  right: 'evaluate',
  shown: () => store.systemParams.sysSupplierEvaluate !== 0,
  async run(list) {
    await showConfirm({ message: '是否确认评价选中的单据?只能对已审核未评价且未月结的单据进行评价' })
    const [bill, ...others] = list.ticked()
    if (!bill) return
    const ids = idsOf(list).join(',')
    const check = $qyApi<{ checkEvaluates?: Evaluated[] }>('stockInBill.checkEvaluate')
    const { checkEvaluates } = await answerOf(check({ data: { billIds: ids, billType: BILL_TYPE } })).catch(
      async ({ message = '' }: ErrorRecord) => {
        await showAlert({ message })
        return { checkEvaluates: [] }
      },
    )
    const [first] = checkEvaluates ?? []
    if (!first) return
    await evaluate({
      billType: `${BILL_TYPE}`,
      bill: {
        ids,
        sysbillCode: others.length ? `${others.length + 1}个` : bill.sysbillCode,
        shopDTO: { name: first.shop },
        supplierDTO: { name: first.supplier },
      },
    })
  },
}

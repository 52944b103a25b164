import { callApi } from '@/server'
import { $qyToast, showAlert, showConfirm } from '@/ui/messages'
import { refusalOf } from '@/core/pure/envelope'
import type { Step } from '../actions'
import type { BatchAction, ListedBill } from '../bill-list/useBillList'
import { evaluate, type EvaluatedBill, type Evaluation } from './evaluate'

/** Lets the user score the delivery of one bill, if the server has criteria for it. */
export const evaluateDelivery =
  (evaluation: Omit<Evaluation, 'bill'>): Step<{ id: string; header: EvaluatedBill }> =>
  async ({ id, header }) => {
    const { supplierEvaluateRecords } = await callApi<{ supplierEvaluateRecords?: unknown[] }>(
      'stockInBill.getEvaluate',
      id,
    )
    if (!supplierEvaluateRecords?.length) return $qyToast.fail('没有可用的供货商评价档案！')
    return evaluate({ ...evaluation, bill: header })
  }

/** The names of a bill's parties that can be scored. */
interface Evaluated {
  shop?: string
  supplier?: string
  center?: string
}

/** The batch action that gives the ticked bills the same scores. */
export const evaluateTicked = <Bill extends ListedBill & EvaluatedBill>(
  { billType, ofCentre }: Pick<Evaluation, 'billType' | 'ofCentre'>,
  shown?: () => boolean,
): BatchAction<Bill> => ({
  text: '批量评价',
  right: 'evaluate',
  shown,
  async run({ ticked, lookAgain }) {
    await showConfirm({ message: '是否确认评价选中的单据?只能对已审核未评价且未月结的单据进行评价' })
    const bills = ticked()
    const [bill, ...others] = bills
    if (!bill) return
    await lookAgain()
    const ids = bills.map(({ id }) => id).join(',')
    const { checkEvaluates } = await callApi<{ checkEvaluates?: Evaluated[] }>('stockInBill.checkEvaluate', {
      data: { billIds: ids, billType: Number(billType) },
    }).catch(async (failure: unknown) => {
      const { message = '' } = refusalOf(failure)
      await showAlert({ message })
      return { checkEvaluates: [] }
    })
    const [first] = checkEvaluates ?? []
    if (!first) return
    await evaluate({
      billType,
      ofCentre,
      bill: {
        ids,
        sysbillCode: others.length ? `${bills.length}个` : bill.sysbillCode,
        shopDTO: { name: first.shop },
        supplierDTO: { name: first.supplier },
        rdcDTO: { name: first.center },
      },
    })
  },
})

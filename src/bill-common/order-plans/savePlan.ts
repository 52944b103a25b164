import { reload, runSteps, sayAnswer, saveChanges, type Step } from '../actions'
import type { J4Family } from '../j4/j4Family'
import type { J4Header } from '../j4/j4Header'
import type { BillLine } from '../lines'
import { makeOnce } from '../makeOnce'
import { askPlanName } from '@/ui/popups/askText'
import type { BillEditor } from '../useBillEditor'
import { findPlans } from './orderPlans'

/**
 * Saves the bill's goods as a plan, under a name that the user gives. The bill itself is saved first if it is
 * still open, or was changed.
 */
export const savePlan =
  <Header extends J4Header, Line extends BillLine>(
    { requests }: J4Family<Header, Line>,
    billType: number,
  ): Step<BillEditor<Header, Line>> =>
  async (bill, run) => {
    const { planName: houseName } = await askPlanName(bill.header.shopDTO)
    const isToSave = () => bill.isEditable() || bill.isChanged()
    await runSteps(bill, [saveChanges(requests.save, isToSave, true)], run)
    const shopId = bill.header.shopDTO?.id
    run.answer = await makeOnce<{ houseName: string }, { message?: string }>(
      `${bill.family.list}/${bill.id}/plan`,
      { houseName },
      {
        send: (plan) => requests.operation('createPlanByOrder')(bill.id, plan),
        find: ({ houseName: name }) =>
          findPlans({ shopId, billType }, name).then((plans) =>
            plans.some((plan) => plan.name === name) ? { message: '操作成功' } : undefined,
          ),
      },
    )
    await runSteps(bill, [reload, sayAnswer], run)
  }

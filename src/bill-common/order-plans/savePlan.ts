import { reload, runSteps, sayAnswer, saveChanges, type Step } from '../actions'
import type { J4Family } from '../j4/j4Family'
import type { J4Header } from '../j4/j4Header'
import type { BillLine } from '../lines'
import { askIfOwn, makeOnce } from '../makeOnce'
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
    const findIds = async (planName: string) => {
      const plans = await findPlans({ shopId, billType }, planName)
      return plans.filter(({ name }) => name === planName).map(({ id }) => id)
    }
    run.answer = await makeOnce(
      `${bill.family.list}/${bill.id}/plan`,
      { houseName },
      {
        look: () => findIds(houseName),
        send: (plan): Promise<{ message?: string }> => requests.operation('createPlanByOrder')(bill.id, plan),
        async find(plan, before) {
          const isNew = (await findIds(plan.houseName)).some((id) => !before.includes(id))
          const isOwn = isNew && (await askIfOwn(`常订方案${plan.houseName}是刚才保存的吗?`))
          return isOwn ? { message: '操作成功' } : undefined
        },
      },
    )
    await runSteps(bill, [reload, sayAnswer], run)
  }

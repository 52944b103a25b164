import { refuseWhileOpen, runSteps, type ActionRow, type Refusal, type Step } from '@/bill-common/actions'
import { cloudActions } from '@/bill-common/cloud/cloudActions'
import { chooseOne } from '@/ui/popups/choices'
import { centerInside4cld, type Bill, type Header } from './family'

/** The header fields that must be filled before lines are picked. */
export const headerReasons = (dateToast: Refusal<Header>['toast']): Refusal<Header>[] => [
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!', toast: dateToast },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ outStore }) => !outStore?.id, message: '请先选择出库仓库!' },
  { applies: ({ inStore }) => !inStore?.id, message: '请先选择入库仓库!' },
  { applies: ({ outStore, inStore }) => outStore?.id === inStore?.id, message: '出入库仓库不能相同!' },
]

const usual = cloudActions(centerInside4cld)
export const { leaving } = usual

const offerMore: Step<Bill> = async (bill) => {
  const { steps } = await chooseOne([{ id: 0, name: '复制单据', steps: usual.copySteps }])
  await runSteps(bill, steps)
}

export const actions: ActionRow<Bill>[] = [
  {
    text: '更多',
    type: 'primary',
    right: 'copy',
    steps: [refuseWhileOpen(headerReasons('fail')), offerMore],
  },
  usual.remove,
  usual.giveBack,
  usual.unaudit,
  usual.unRecheck,
  usual.audit,
  usual.submit,
  usual.save,
  usual.recheck,
]

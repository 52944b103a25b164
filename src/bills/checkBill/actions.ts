import {
  ask,
  askToDelete,
  audit,
  reload,
  remove,
  runSteps,
  say,
  send,
  leave,
  type ActionRow,
  type Request,
  type Step,
} from '@/bill-common/actions'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isOpen, isWeighingFree } from '@/bill-common/j4/j4Header'
import { $qyToast } from '@/ui/messages'
import { checkBill } from './family'
import type { Bill, Header } from './record'

const { requests } = checkBill
const usual = j4Actions(checkBill, { saved: say('保存成功'), unauditsEmpty: true })

/** Saves before another operation. The next step starts without waiting for the toast. */
export const saveAtOnce: Step[] = [send(requests.save), reload, () => void $qyToast.success('保存成功')]

/** A button that runs a server operation on the bill, after a save if the user may save. */
const afterSave = (
  row: Pick<ActionRow<Bill>, 'text' | 'right' | 'shown'>,
  question: string,
  request: Request,
): ActionRow<Bill> => ({
  ...row,
  type: 'info',
  decides: false,
  steps: [
    ask(question),
    refuseEmpty,
    (bill, run) => checkBill.can('save') && runSteps(bill, saveAtOnce, run),
    send(request),
    reload,
    say(`${row.text}成功`),
  ],
})

const takesOthers = ({ planId, houseDTO }: Header) => Boolean(planId) || houseDTO?.isCheckItem === '1'

export const actions: ActionRow<Bill>[] = [
  afterSave(
    { text: '刷新账存', right: 'refreshAccounts', shown: isOpen },
    '确定要刷新账存吗?',
    requests.operation('refreshBill'),
  ),
  {
    ...usual.remove,
    steps: [askToDelete('确定要删除单据吗?'), remove((id) => requests.remove(id)), say('删除成功！'), leave],
  },
  {
    ...usual.audit,
    steps: [ask('确定要审核该单据吗?'), refuseEmpty, audit(requests.audit), reload, say('审核成功')],
  },
  {
    ...usual.unaudit,
    shown: (header) => header.billState === 1 && header.billReState === 0 && isWeighingFree(header),
  },
  { ...usual.recheck, type: 'primary', right: 'rdCheck' },
  { ...usual.unRecheck, type: 'primary' },
  usual.save,
  onlyIf(({ hasSumBatch }) => Boolean(hasSumBatch), { ...usual.weigh, class: 'yellow' }),
  usual.unweigh,
  usual.endWeighing,
  afterSave(
    {
      text: '加入有库存品项',
      right: 'addItemsInstock',
      shown: (header) => isOpen(header) && takesOthers(header),
    },
    '是否将盘点仓库中其它有库存的品项，加入到盘点单中？',
    requests.operation('addItemsToDetail'),
  ),
]

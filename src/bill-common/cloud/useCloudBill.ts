import { useRoute } from 'vue-router'
import type { BillType } from '@/core/pure/permissionTables'
import type { PermissionMap } from '@/core/pure/permissions'
import { onReturn } from '@/core/router'
import { store } from '@/core/state/store'
import { runAction, fallBackTo } from '@/ui/messages'
import {
  ask,
  create,
  needLines,
  openStored,
  runSteps,
  say,
  showCreated,
  useActions,
  type ActionRow,
  type Step,
} from '../actions'
import type { BillLine } from '../lines'
import { knowTaxes } from '../taxes'
import { useTypingLock } from '@/ui/rows/typingLock'
import { useBillEditor, type AnyBill, type BillEditor } from '../useBillEditor'
import { useLeaveQuestion, type LeaveQuestion } from '../useLeaveQuestion'
import type { CloudHeader } from './cloudBill'
import type { CloudFamily } from './cloudFamily'

interface StoredBill<Bill extends AnyBill> {
  actions: readonly ActionRow<Bill>[]
  leaving: LeaveQuestion<Bill>
  /** Reads the parameters of the bill type. */
  readParams?: () => Promise<unknown>
}

/**
 * Reads the user's rights and the parameters at the same time. The rights are taken in a step of their own, since the
 * action ends between two steps when the user leaves: they must not reach the next bill.
 */
const takeRights = <Header extends CloudHeader, Line extends BillLine>(
  { requests, billRights }: CloudFamily<Header, Line>,
  readParams?: () => Promise<unknown>,
): Step<BillEditor<Header, Line>>[] => [
  async ({ id }, run) => {
    const rights = billRights === 'none' ? undefined : requests.rights(id)
    const [answer] = await Promise.all([rights, readParams?.()])
    run.answer = answer
  },
  (_bill, { answer }) => {
    const billAuth = answer as PermissionMap | undefined
    if (!billAuth) return
    if (billRights === 'add') store.EXTEND_AUTH({ billAuth })
    else store.RESET_BILL_AUTH(billAuth)
  },
]

/** Returns the bill of a details screen, with its buttons. */
export function useCloudBill<Header extends CloudHeader, Line extends BillLine, Type extends BillType>(
  family: CloudFamily<Header, Line, Type>,
  { actions, leaving, readParams }: StoredBill<BillEditor<Header, Line, NoInfer<Type>>>,
) {
  const bill = useBillEditor(family, String(useRoute().query.orderId))
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, leaving)
  openStored(bill, [knowTaxes, ...takeRights(family, readParams)])
  return { bill, buttons: useActions(bill, actions, lock) }
}

interface NewBill<Header, Bill> {
  /** Returns the header that the bill starts with. */
  header: () => Header
  /** Reads the parameters of the bill type. If that fails, the bill uses those that were read last. */
  readParams?: () => Promise<unknown>
  /** Offered when the bill has no lines. Without it, a bill can be made of its header alone. */
  addLines?: (bill: Bill) => unknown
  /** Run before any question. */
  checks?: readonly Step<Bill>[]
  question?: Step<Bill>
  /** Skips `question` when the user creates the bill on leaving, where he was asked already. */
  asksOnce?: boolean
  /** Returns further fields for the request. */
  more?: (header: Header) => object
}

/** Returns the bill of a create screen, with the button that creates it. */
export function useNewCloudBill<Header extends CloudHeader, Line extends BillLine>(
  family: CloudFamily<Header, Line>,
  {
    header,
    readParams,
    addLines,
    checks = [],
    question = ask('确定生成单据吗?'),
    asksOnce,
    more,
  }: NewBill<Header, BillEditor<Header, Line>>,
) {
  type Bill = BillEditor<Header, Line>
  const bill = useBillEditor(family)
  const lock = useTypingLock()
  const stepsWith = (...questions: Step<Bill>[]): Step<Bill>[] => [
    ...checks,
    ...(addLines ? [needLines<Bill>(addLines)] : []),
    ...questions,
    create<Bill>(family.requests, more),
    say('生成单据成功'),
    showCreated,
  ]
  const steps = stepsWith(question)

  useLeaveQuestion(bill, lock, {
    applies: () => bill.hasLines(),
    message: '当前单据未生成<br/>是否生成单据?',
    instead: asksOnce ? stepsWith() : steps,
  })
  // Runs again when the user has signed in anew: it reads the rights, and keeps a bill that he has begun.
  const open = () =>
    runSteps(bill, [
      knowTaxes,
      // Rights that can't be read don't stop the user: he starts the bill with the rights that he has.
      async (_bill, run) => {
        const rights =
          family.billRights !== 'none' && family.requests.rights('0').catch(fallBackTo(undefined))
        if (readParams) await readParams().catch(fallBackTo(undefined))
        run.answer = await rights
      },
      (_bill, { answer }) => {
        const billAuth = answer as PermissionMap | false | undefined
        if (!billAuth) return
        if (family.replacesNewRights) store.RESET_BILL_AUTH(billAuth)
        else store.EXTEND_AUTH({ billAuth })
      },
      () => bill.stage === 'awaited' && bill.start(header()),
    ])
  void runAction(open)
  onReturn(() => void runAction(open))
  return { bill, buttons: useActions(bill, [{ text: '生成单据', type: 'primary', steps }], lock) }
}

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
import { useTypingLock } from '../typingLock'
import { useBillEditor, type AnyBill, type BillEditor } from '../useBillEditor'
import { useLeaveQuestion, type LeaveQuestion } from '../useLeaveQuestion'
import type { CloudHeader } from './cloudBill'
import type { CloudFamily } from './cloudFamily'

interface StoredBill<Bill extends AnyBill> {
  actions: readonly ActionRow<Bill>[]
  leaving: LeaveQuestion<Bill>
  /** Runs before the bill is read. */
  first?: readonly Step<Bill>[]
}

/** Two steps: the rights of a bill that was left meanwhile must not reach the next one. */
const takeRights = <Header extends CloudHeader, Line extends BillLine>({
  requests,
  billRights,
}: CloudFamily<Header, Line>): Step<BillEditor<Header, Line>>[] => [
  async ({ id }, run) => (run.answer = await requests.rights(id)),
  (_bill, { answer }) => {
    const billAuth = answer as PermissionMap
    if (billRights === 'add') store.EXTEND_AUTH({ billAuth })
    else store.RESET_BILL_AUTH(billAuth)
  },
]

/** The bill of a details screen, with its buttons. */
export function useCloudBill<Header extends CloudHeader, Line extends BillLine, Type extends BillType>(
  family: CloudFamily<Header, Line, Type>,
  { actions, leaving, first = [] }: StoredBill<BillEditor<Header, Line, NoInfer<Type>>>,
) {
  const bill = useBillEditor(family, String(useRoute().query.orderId))
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, leaving)
  openStored(bill, [knowTaxes, ...first, ...(family.billRights === 'none' ? [] : takeRights(family))])
  return { bill, buttons: useActions(bill, actions, lock) }
}

interface NewBill<Header, Bill> {
  /** What the bill begins with. */
  header: () => Header
  /** Reads the parameters of the bill type. When that fails, the bill begins by those that were read last. */
  readParams?: () => Promise<unknown>
  /** Offered in the place of a bill without lines; without it, a bill is made of its header alone. */
  addLines?: (bill: Bill) => unknown
  /** Run before anything is asked. */
  checks?: readonly Step<Bill>[]
  question?: Step<Bill>
  /** Whoever wants the bill made while leaving is not asked that question as well. */
  asksOnce?: boolean
  /** Completes the request. */
  more?: (header: Header) => object
}

/** The bill of a create screen, with the button that makes it. */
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
  // Whoever signs in again has the rights on all new bills, and what was begun goes on.
  const open = () =>
    runSteps(bill, [
      knowTaxes,
      // The rights of new bills are not worth a bill: without them the user begins with those they have.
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

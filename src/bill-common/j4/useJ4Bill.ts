import { useRoute } from 'vue-router'
import type { BillType } from '@/core/pure/permissionTables'
import { runOnEntry } from '@/core/router'
import { openStored, useActions, type ActionRow, type Step } from '../actions'
import type { BillLine } from '../lines'
import { closeQuestion } from '@/ui/popups/popups'
import { useTypingLock } from '@/ui/rows/typingLock'
import { useBillEditor, type AnyBill, type BillEditor } from '../useBillEditor'
import { useLeaveQuestion, type LeaveQuestion } from '../useLeaveQuestion'
import { followApproval } from './approval'
import type { J4Family } from './j4Family'

interface StatefulHeader {
  /** 0: not audited. */
  billState?: number
  /** `billState` under the name that inquiries use. */
  planState?: number
}

interface Options<Bill> {
  /** The question on leaving, where it differs from the usual one. */
  leaving?: LeaveQuestion<Bill>
}

/** Returns the bill of a details screen, with its buttons. */
export function useJ4Bill<Header extends StatefulHeader, Line extends BillLine, Type extends BillType>(
  family: J4Family<Header, Line, Type>,
  actions: readonly ActionRow<BillEditor<Header, Line, NoInfer<Type>>>[],
  {
    leaving = {
      applies: ({ header }) => (header.billState ?? header.planState) === 0,
      message: closeQuestion,
    },
  }: Options<BillEditor<Header, Line, Type>> = {},
) {
  const bill = useBillEditor(family, String(useRoute().query[family.idField ?? 'orderId']))
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, leaving)
  if (family.approval) followApproval(bill, family.approval)
  openStored(bill)
  return { bill, buttons: useActions(bill, actions, lock) }
}

interface NewBillOptions<Bill extends AnyBill> extends Pick<Options<Bill>, 'leaving'> {
  /** The lines that the new bill starts with. */
  lines?: Bill['lines']
  /** Completes the header with data from the server, once the screen shows the bill. */
  preset?: (header: Bill['header']) => unknown
}

/** Returns the header for code that fills it in: such writes don't count as edits that leaving would lose. */
const notEdited = <Header extends object>(bill: {
  header: Header
  takeStored(fields: object): void
}): Header =>
  new Proxy(bill.header, {
    set(_header, name, value) {
      bill.takeStored({ [name]: value })
      return true
    },
  })

const areSteps = <Bill extends AnyBill>(
  actions: readonly Step<Bill>[] | readonly ActionRow<Bill>[],
): actions is readonly Step<Bill>[] => actions.every((action) => typeof action === 'function')

/** Returns the bill of a create screen. `actions` are the steps of its only button, or the rows of its buttons. */
export function useNewJ4Bill<Header extends StatefulHeader, Line extends BillLine, Type extends BillType>(
  family: J4Family<Header, Line, Type>,
  header: Header,
  actions:
    | readonly Step<BillEditor<Header, Line, Type>>[]
    | readonly ActionRow<BillEditor<Header, Line, NoInfer<Type>>>[],
  {
    leaving = { applies: () => true, message: closeQuestion },
    preset,
    lines,
  }: NewBillOptions<BillEditor<Header, Line, Type>> = {},
) {
  const bill = useBillEditor(family)
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, leaving)
  bill.start(header, lines)
  if (preset) runOnEntry(() => preset(notEdited(bill)))
  const rows = areSteps(actions)
    ? [{ text: '生成单据', type: 'primary' as const, steps: [...actions] }]
    : actions
  return { bill, buttons: useActions(bill, rows, lock) }
}

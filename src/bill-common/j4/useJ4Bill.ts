import { useRoute } from 'vue-router'
import { runAction } from '@/ui/messages'
import { useActions, type ActionRow, type Step } from '../actions'
import type { Family } from '../family'
import type { BillLine } from '../lines'
import { useTypingLock } from '../typingLock'
import { useBillEditor, type BillEditor } from '../useBillEditor'
import { useLeaveQuestion } from '../useLeaveQuestion'

interface J4Header {
  /** 0: not audited. */
  billState?: number
}

/** Asked whether or not something has changed. */
const message = '若已修改,请先保存单据<br/>是否关闭页面?'

/** The bill of a details screen, with its buttons. */
export function useJ4Bill<Header extends J4Header, Line extends BillLine>(
  family: Family<Header, Line>,
  actions: readonly ActionRow<BillEditor<Header, Line>>[],
) {
  const bill = useBillEditor(family, String(useRoute().query.orderId))
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, { applies: ({ header }) => header.billState === 0, message })
  void runAction(() => bill.read())
  return { bill, buttons: useActions(bill, actions, lock) }
}

/** The bill of a create screen, with the button that makes it. */
export function useNewJ4Bill<Header extends J4Header, Line extends BillLine>(
  family: Family<Header, Line>,
  header: Header,
  steps: Step<BillEditor<Header, Line>>[],
) {
  const bill = useBillEditor(family)
  const lock = useTypingLock()
  useLeaveQuestion(bill, lock, { applies: () => true, message })
  void bill.start(header)
  return { bill, buttons: useActions(bill, [{ text: '生成单据', type: 'primary', steps }], lock) }
}

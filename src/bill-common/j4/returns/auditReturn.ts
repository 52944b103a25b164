import { ask, audit, say, type ActionRow, type Step } from '../../actions'
import type { BillEditor } from '../../useBillEditor'
import type { J4Family } from '../j4Family'
import type { ReturnHeader, ReturnLine } from './returnLine'

/** The server may store an audited return under another id. */
const readAudited: Step = (bill, { answer }) => {
  const [audited] = (answer as { storeBills?: { id?: string }[] } | undefined)?.storeBills ?? []
  return bill.read(audited?.id)
}

/** The audit of a return, as a button. `checkLines` runs behind the question. */
export const auditReturn = <Header extends ReturnHeader, Line extends ReturnLine>(
  { requests }: J4Family<Header, Line>,
  button: ActionRow<BillEditor<Header, Line>>,
  checkLines: Step<BillEditor<Header, Line>>,
): ActionRow<BillEditor<Header, Line>> => ({
  ...button,
  steps: [ask('确定要审核该单据吗?'), checkLines, audit(requests.audit), readAudited, say('审核成功')],
})

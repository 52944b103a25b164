import { $qyToast, Stopped } from '@/ui/messages'
import { ask, audit, say, type ActionRow, type Step } from '../../actions'
import type { BillEditor } from '../../useBillEditor'
import type { J4Family } from '../j4Family'
import type { ReturnHeader, ReturnLine } from './returnLine'

interface Audited {
  storeBills?: {
    /** The server may store an audited return under another id. */
    id?: string
    /** "1": the return is closed, and can't be shown any more. */
    close?: string
  }[]
}

const showAudited: Step = async (bill, { answer }) => {
  const [audited] = (answer as Audited | undefined)?.storeBills ?? []
  if (audited?.close !== '1') return bill.read(audited?.id)
  await $qyToast.success('审核成功')
  bill.leave()
  throw new Stopped()
}

/** Returns the audit button of a return. `checkContent` runs after the question. */
export const auditReturn = <Header extends ReturnHeader, Line extends ReturnLine, Right>(
  { requests }: J4Family<Header, Line>,
  button: ActionRow<BillEditor<Header, Line>, Right>,
  checkContent: Step<BillEditor<Header, Line>>,
): ActionRow<BillEditor<Header, Line>, Right> => ({
  ...button,
  steps: [ask('确定要审核该单据吗?'), checkContent, audit(requests.audit), showAudited, say('审核成功')],
})

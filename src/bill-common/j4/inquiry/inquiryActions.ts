import { ask, audit, reload, say, send, type ActionRow, type Request, type Step } from '../../actions'
import type { BillLine } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import { j4Actions } from '../j4Actions'
import type { J4Family } from '../j4Family'
import { isAtStage, isPastApproval } from '../j4Header'
import { isUnaudited, type InquiryHeader } from './inquiryHeader'

interface Options<Bill> {
  /** Ends an action on a bill that is incomplete. */
  checkContent: Step<Bill>
  recheck: Request
  unRecheck: Request
}

/** The buttons that quotations and price comparisons share. */
export function inquiryActions<Header extends InquiryHeader, Line extends BillLine>(
  family: J4Family<Header, Line>,
  { checkContent, recheck, unRecheck }: Options<BillEditor<Header, Line>>,
) {
  type Action = ActionRow<BillEditor<Header, Line>>
  const usual = j4Actions(family, { checkContent, saved: say('保存成功'), unauditsEmpty: true })
  const { requests } = family
  const isAudited = ({ planState, reChecked }: Header) => planState === 1 && reChecked === false

  return {
    ...usual,
    remove: {
      ...usual.remove,
      shown: (header) => isUnaudited(header) && isAtStage(header, '-3', '-2', '-1', '0'),
    } satisfies Action,
    save: { ...usual.save, type: 'info' } satisfies Action,
    audit: {
      ...usual.audit,
      type: 'primary',
      shown: (header, bill) => isUnaudited(header) && isPastApproval(header, bill),
      steps: [checkContent, ask('确定要审核该单据吗?'), audit(requests.audit), reload, say('审核成功')],
    } satisfies Action,
    unaudit: {
      ...usual.unaudit,
      shown: isAudited,
    } satisfies Action,
    recheck: {
      ...usual.recheck,
      type: 'primary',
      shown: isAudited,
      steps: [ask('确定要复审该单据吗?'), send(recheck), reload, say('复审成功')],
    } satisfies Action,
    unRecheck: {
      ...usual.unRecheck,
      right: 'cancelRecheck',
      shown: ({ reChecked }) => reChecked === true,
      steps: [ask('确定要取消复审该单据吗?'), send(unRecheck), reload, say('取消复审成功')],
    } satisfies Action,
  }
}

import { $qyHttp, shopUrl } from '@/server'
import { showConfirm } from '@/ui/messages'
import { audit, reload, say, type Request, type Step } from '../actions'
import type { BillLine } from '../lines'
import type { AnyBill } from '../useBillEditor'
import { refuseEmpty } from './j4Actions'

// Received goods without a price are mostly a mistake, so the user is asked about them before an audit.

interface PricedLine extends BillLine {
  inMoneyWithTax?: number | string
}

interface AuditQuestion<Line> {
  /** Whether this server has the question switched on. */
  isOn: () => boolean
  message?: string
  /** Returns false for lines that may be free. */
  counts?: (line: Line) => boolean
}

/** Asks before an audit, and mentions goods without a price. */
export const askToAudit =
  <Line extends PricedLine>({
    isOn,
    message = '存在价格为0的品项，是否继续审核?',
    counts = () => true,
  }: AuditQuestion<Line>): Step<{ lines: readonly Line[] }> =>
  ({ lines }) => {
    const isFree = (line: Line) => counts(line) && Number(line.inMoneyWithTax) === 0
    return showConfirm({ message: isOn() && lines.some(isFree) ? message : '确定要审核该单据吗?' })
  }

/** The steps of an audit that asks about goods without a price. */
export const auditPriced = <Bill extends AnyBill>(request: Request, isOn: () => boolean): Step<Bill>[] => [
  refuseEmpty,
  askToAudit({ isOn }),
  refuseEmpty,
  audit(request),
  reload,
  say('审核成功'),
]

interface BatchQuestion {
  resource: string
  isOn: () => boolean
  message?: string
}

/** Returns the question before a batch audit. The server names the bills that contain goods without a price. */
export const batchQuestion =
  ({ resource, isOn, message = '存在价格为0的单据，是否继续审核?' }: BatchQuestion) =>
  async (ids: readonly string[]): Promise<string> => {
    const usual = '确定要审核所选单据?'
    if (!isOn()) return usual
    const answer = await $qyHttp.requestGet<unknown>({
      url: shopUrl(`/${resource}`),
      data: { m: 'getBill4MoneyIsZero', billIds: ids.join(',') },
    })
    const isList = typeof answer === 'string' || Array.isArray(answer)
    const free = isList ? String(answer) : Object.values(answer ?? {}).join(',')
    return free ? message + free : usual
  }

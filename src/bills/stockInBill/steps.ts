import {
  create,
  refuseWhileOpen,
  reload,
  runSteps,
  saveFirst,
  say,
  send,
  showCreated,
  type Refusal,
  type Step,
} from '@/bill-common/actions'
import { refuseEmpty } from '@/bill-common/j4/j4Actions'
import { groupLines, sentLines } from '@/bill-common/lines'
import { callApi } from '@/server'
import { stockInBill } from './family'
import { can, houseOf, type Bill, type Header, type Line } from './record'

// Steps shared by buttons, icons and header rows.

export type Steps = Step<Bill>[]

const because = (message: string, applies: Refusal<Header>['applies']): Refusal<Header> => ({
  message,
  applies,
  toast: 'fail',
})

const lacksMemo = ({ billMemo }: Header) => can('billMemoRequired') && !billMemo

/** Checks the header before lines are added. On a stored bill, only the date can be missing. */
export const checkHeader: Step<Bill> = refuseWhileOpen<Header>([
  because('请先选择业务日期!', ({ businessDate }) => !businessDate),
  because('请先选择入库机构!', ({ id, shopDTO }) => !id && !shopDTO?.id),
  because('请先选择供货商!', ({ id, supplierDTO }) => !id && !supplierDTO?.id),
  because('请填写备注!', (header) => !header.id && lacksMemo(header)),
])

/** Bills that were made automatically need no memo. */
const needMemo = refuseWhileOpen<Header>([
  because('请填写备注!', (header) => ![0, 7].includes(header.autoType ?? 1) && lacksMemo(header)),
])

/** Checks a bill before most actions. */
export const checkContent: Step<Bill> = (bill, run) => runSteps(bill, [needMemo, refuseEmpty], run)

const { requests } = stockInBill

/** Saves scanned counts without a question. */
export const saveAtOnce: Steps = [send(requests.save), reload, say('保存成功')]

const byHouse = (lines: Line[]) =>
  groupLines(lines, houseOf).map((group) => ({
    ...group.house,
    details: sentLines(group.lines, 'goodsUUid'),
  }))

/** Creates the bill. The request also needs the lines grouped by warehouse. */
const createStored = create<Bill>(requests, (_header, lines) => ({
  details: byHouse(lines),
}))

/** Creates a bill without a question, and shows it. */
export const createAtOnce: Steps = [createStored, say('生成单据成功'), showCreated]

/** Updates the lines to current prices. */
export const refreshPrices: Steps = [
  checkContent,
  saveFirst(requests.save),
  send((id) => callApi('stockInBill.refreshAccounts', id)),
  reload,
  say('刷新价格成功'),
]

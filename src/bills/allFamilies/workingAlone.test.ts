import type { AxiosRequestConfig } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { markEdited } from '@/bill-common/lines'
import { useBillEditor } from '@/bill-common/useBillEditor'
import { createWorld } from '../../../practice-server/world'
import { answer, findBills, practice, type AnyFamily } from './practicePhone'

// A user who works alone on a bill must never be told that others have changed it, whatever the server completes,
// rounds or counts after a save.

/** True: the server carries out requests, but its answers are lost. */
let losesAnswers = false

async function answerWithNotes(request: AxiosRequestConfig) {
  const { status, data } = await answer(request)
  if (losesAnswers) throw new Error('lost')
  const bill = (_name: string, value: unknown) =>
    typeof value === 'object' && value && 'sysbillCode' in value ? { ...value, ...notes() } : value
  return { status, data: JSON.parse(JSON.stringify(data), bill) as unknown }
}
practice.answer = answerWithNotes

/** Fields that servers add to a bill and change with each save. */
const notes = () => {
  const saves = practice.world.requests.filter(({ verb }) => verb === 'PUT').length
  return { version: saves, modifyDate: 1.7e12 + saves, sumOfMoneys: saves * 9.5 }
}

vi.mock('axios', () => import('./practiceAxios'))
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))

const families = Object.values(
  import.meta.glob<Record<string, unknown>>('../*/family.ts', { eager: true }),
).flatMap((file) =>
  Object.values(file).filter(
    (value): value is AnyFamily => 'read' in Object(value) && 'list' in Object(value),
  ),
)

/** Returns the id of the family's newest bill. */
const findBill = async (family: AnyFamily): Promise<string> =>
  (await findBills(family)).findLast(({ details }) => details.length < 100)?.id ?? ''

beforeEach(() => {
  practice.world = createWorld()
  losesAnswers = false
})

it.each(families)('$title ($list)', async (family) => {
  const bill = useBillEditor(family, await findBill(family))
  await bill.read()
  const decide = () => bill.lookAgain({ decidedAt: Date.now() + 1 })
  await decide()
  const { save } = family.requests
  const [line] = bill.lines
  if (!save || !line) return
  const [amount = 'memo'] = Object.keys(line).filter((name) => /Amount/.test(name))
  const change = (value: number) => {
    Object.assign(line, { [amount]: value })
    markEdited(line)
  }

  change(7)
  bill.storeBehind((content) => save(bill.id, content))
  await bill.catchUp()
  await decide()

  change(8)
  bill.lines.push({ ...line, id: undefined, uuid: 'new', changeType: 'add' })
  losesAnswers = true
  await expect(bill.send((content) => save(bill.id, content))).rejects.toBeDefined()
  losesAnswers = false
  await decide()
  expect(bill.lines[0]?.[amount]).toBe(8)
})

import type { AxiosRequestConfig } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Family } from '@/bill-common/family'
import { markEdited, type BillLine } from '@/bill-common/lines'
import { useBillEditor } from '@/bill-common/useBillEditor'
import { store } from '@/core/state/store'
import { billResources } from '../../practice-server/families'
import { billsOf } from '../../practice-server/billStore'
import { serve } from '../../practice-server/server'
import { createWorld, type World } from '../../practice-server/world'

// Whoever works alone on a bill is never told that others have changed it, whatever the server completes, rounds or
// counts after a save.

type Line = BillLine & Record<string, unknown>
type AnyFamily = Family<object, Line> & {
  requests: { save?: (id: string, content: object) => Promise<unknown> }
}

let world: World
let path = ''
/** The server does what it is asked for, but nobody hears of it. */
let losesAnswers = false

async function answer({ method = '', url = '', params, data }: AxiosRequestConfig) {
  path = url.replace(/^https?:\/\/[^/]+/, '')
  const query = new URLSearchParams(JSON.parse(JSON.stringify(params)) as Record<string, string>)
  const request = { verb: method.toUpperCase(), url: `${path}?${query.toString()}`, cookies: {} }
  const body = typeof data === 'string' ? (JSON.parse(data) as unknown) : undefined
  const answered = await serve(new Map([['', world]]), { ...request, body })
  if (losesAnswers) throw new Error('lost')
  const bill = (_name: string, value: unknown) =>
    typeof value === 'object' && value && 'sysbillCode' in value ? { ...value, ...notes() } : value
  return { status: 200, data: JSON.parse(JSON.stringify(answered?.body), bill) as unknown }
}
const server = vi.hoisted(() => ({ answer: undefined as unknown }))
server.answer = answer

/** What servers say of a bill beside its content. */
const notes = () => {
  const saves = world.requests.filter(({ verb }) => verb === 'PUT').length
  return { version: saves, modifyDate: 1.7e12 + saves, sumOfMoneys: saves * 9.5 }
}

vi.mock('axios', async (original) => {
  const { default: axios } = await original<typeof import('axios')>()
  const create = (config: object) =>
    axios.create({ ...config, adapter: (request) => (server.answer as typeof answer)(request) as never })
  return { default: { ...axios, create } }
})
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))

const families = Object.values(
  import.meta.glob<Record<string, unknown>>('./*/family.ts', { eager: true }),
).flatMap((file) =>
  Object.values(file).filter(
    (value): value is AnyFamily => 'read' in Object(value) && 'list' in Object(value),
  ),
)

async function signIn(isCloud: boolean): Promise<void> {
  const account = { username: isCloud ? 'center' : 'store', password: '123456', deviceId: 'A' }
  const login = { verb: 'POST', url: '/mbapi/login/', cookies: {}, body: account }
  const answered = await serve(new Map([['', world]]), login)
  const [token] = /(?<="loginFlag":")[^"]*/.exec(JSON.stringify(answered?.body)) ?? []
  Object.assign(store, { netAddressX: isCloud ? 'localhost/vovad' : 'localhost' })
  Object.assign(store.loginer, { loginFlag: token, loginerId: 'u1', loginerShopId: isCloud ? 'c01' : 's01' })
}

/** The family's newest bill. */
async function findBill(family: AnyFamily): Promise<string> {
  await signIn('operations' in family)
  await family.read('?').then(undefined, () => {})
  const [, name] = /\/accounts\/\w+\/(\w+)/.exec(path) ?? []
  const resource = billResources.find(
    (one) => one.resource === name && (one.server === 'cld') === 'operations' in family,
  )
  return (resource && billsOf(world, resource).findLast(({ details }) => details.length < 100)?.id) ?? ''
}

beforeEach(() => {
  world = createWorld()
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

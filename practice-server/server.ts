import { billRoutes } from './billResource'
import { control, takeFaults } from './controls'
import { accounts, type Account } from './data/people'
import { billResources, familyRoutes } from './families'
import { bySpecificity, findRoute, isFields, Refusal, type Route } from './route'
import type { Verb } from './types'
import { createWorld, type LoggedRequest, type World } from './world'

export interface Incoming {
  verb: string
  /** Path and query string. */
  url: string
  cookies: Record<string, string>
  body: unknown
}

export interface Outgoing {
  status: number
  /** Sent as JSON, or as a page if it is text. Without a body, the connection is cut. */
  body?: unknown
}

const lookupFiles = import.meta.glob<{ routes: Route[] }>(['./{lookups,routes}/*.ts', '!**/*.test.ts'], {
  eager: true,
})

/** The families' own routes come first, so that they take precedence over the general ones. */
const routes = [
  ...familyRoutes,
  ...billResources.flatMap(billRoutes),
  ...Object.values(lookupFiles).flatMap((file) => file.routes),
].sort(bySpecificity)

/** The address that users type for a cloud server contains "/vovad". */
const address = /^(?:\/vovad)?(\/cldpoint)?\/mbapi(\/[^?]*)/

const keptRequests = 2000

/** Removes passwords from the log: everybody in the network can read it, and users may type real ones. */
const withoutPasswords = (body: unknown): unknown =>
  isFields(body) ? Object.fromEntries(Object.entries(body).filter(([name]) => !/password/i.test(name))) : body

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Handles a request; returns undefined if it isn't for the practice server. */
export async function serve(worlds: Map<string, World>, incoming: Incoming): Promise<Outgoing | undefined> {
  const { pathname, searchParams } = new URL(incoming.url, 'http://practice')
  const [, controlName] = /^\/practice\/(\w+)$/.exec(pathname) ?? []
  const [, cloud, path] = address.exec(pathname) ?? []
  if (controlName === undefined && path === undefined) return undefined

  const worldName = incoming.cookies['practice-world'] ?? ''
  const world = worlds.get(worldName) ?? createWorld()
  worlds.set(worldName, world)
  const query = Object.fromEntries(searchParams)
  if (path === undefined) {
    return answering(() =>
      control(world, controlName ?? '', { ...query, ...(isFields(incoming.body) && incoming.body) }),
    )
  }

  const request: LoggedRequest = {
    server: cloud ? 'cld' : 'j4',
    verb: incoming.verb as Verb,
    path,
    query,
    body: incoming.body,
    cookies: incoming.cookies,
  }
  world.requests = [
    ...world.requests.slice(-keptRequests),
    { ...request, body: withoutPasswords(request.body) },
  ]

  const faults = takeFaults(world, request)
  const refused = faults.find(({ kind }) => kind === 'refuse')
  const broken = faults.find(({ kind }) => kind === 'break')
  const outgoing = broken
    ? breakages[broken.how ?? 'connection']
    : answering(() => {
        if (refused) throw new Refusal(refused.message ?? '操作失败', refused.errorCode)
        return answer(world, request)
      })
  await wait(Math.max(0, ...faults.map(({ ms = 0 }) => ms)))
  return outgoing
}

const breakages = {
  connection: { status: 0 },
  error: { status: 500, body: { status: 500, data: { message: 'Internal Server Error' } } },
  page: { status: 200, body: '<html><body>Bad Gateway</body></html>' },
} satisfies Record<string, Outgoing>

/** Wraps the result or the refusal in an envelope. */
function answering(work: () => unknown): Outgoing {
  try {
    const data = work()
    const message = isFields(data) && typeof data.message === 'string' ? data.message : ''
    return { status: 200, body: { result: true, data, message } }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const { errorCode, message, entity } = error
    return { status: 200, body: { result: false, data: { errorCode, message, entity }, message } }
  }
}

function answer(world: World, request: LoggedRequest): unknown {
  const { query, body } = request
  const found = findRoute(routes, { ...request, m: query.m })
  if (!found) throw new Refusal(`演示服务器没有这个接口：${request.verb} ${request.path}`)
  const { route, params } = found
  const call = { ...request, params, fields: { ...query, ...(isFields(body) && body) }, world }
  return route.open
    ? route.answer(call)
    : route.answer({ ...call, account: signedIn(world, query.loginFlag) })
}

function signedIn(world: World, token = ''): Account {
  const signIn = world.signIns.get(token)
  const account = accounts.find(({ username }) => username === signIn?.username)
  if (!signIn || !account) throw new Refusal('登录超时，请重新登录！', '402')
  if (signIn.takenOver) throw new Refusal('您的账号已在其他设备上登陆', '403')
  return account
}

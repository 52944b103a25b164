import type { AxiosRequestConfig } from 'axios'
import type { Family } from '@/bill-common/family'
import { store } from '@/core/state/store'
import { billResources } from '../../../practice-server/families'
import { billsOf } from '../../../practice-server/billStore'
import { serve } from '../../../practice-server/server'
import type { Bill } from '../../../practice-server/types'
import { createWorld } from '../../../practice-server/world'
import type { Line } from './billUser'

// Runs the practice server inside the test process, for tests that cover all families. `practiceAxios.ts` puts it in place
// of the network.

export type AnyFamily = Family<object, Line> & {
  requests: { save?: (id: string, content: object) => Promise<unknown> }
}

export const practice = {
  world: createWorld(),
  /** The path of the last request. */
  path: '',
  answer,
}

export async function answer({ method = '', url = '', params, data }: AxiosRequestConfig) {
  practice.path = url.replace(/^https?:\/\/[^/]+/, '')
  // Like the HTTP client, leaves out parameters without a value.
  const given = Object.entries((params ?? {}) as object).filter(([, value]) => value != null)
  const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)]))
  const request = { verb: method.toUpperCase(), url: `${practice.path}?${query.toString()}`, cookies: {} }
  const body = typeof data === 'string' ? (JSON.parse(data) as unknown) : undefined
  const answered = await serve(new Map([['', practice.world]]), { ...request, body })
  return { status: 200, data: JSON.parse(JSON.stringify(answered?.body)) as unknown }
}

async function signIn(isCloud: boolean): Promise<void> {
  const account = { username: isCloud ? 'center' : 'store', password: '123456', deviceId: 'A' }
  const login = { verb: 'POST', url: '/mbapi/login/', cookies: {}, body: account }
  const answered = await serve(new Map([['', practice.world]]), login)
  const [token] = /(?<="loginFlag":")[^"]*/.exec(JSON.stringify(answered?.body)) ?? []
  Object.assign(store, { netAddressX: isCloud ? 'localhost/vovad' : 'localhost' })
  Object.assign(store.loginer, { loginFlag: token, loginerId: 'u1', loginerShopId: isCloud ? 'c01' : 's01' })
}

/** Signs in as a user who may see them, and returns the bills of a family from the server's data. */
export async function findBills(family: AnyFamily): Promise<Bill[]> {
  const isCloud = 'operations' in family
  await signIn(isCloud)
  await family.read('?').then(undefined, () => {})
  const [, name] = /\/accounts\/\w+\/(\w+)/.exec(practice.path) ?? []
  const resource = billResources.find((one) => one.resource === name && (one.server === 'cld') === isCloud)
  return resource ? billsOf(practice.world, resource) : []
}

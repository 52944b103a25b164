import { importCell } from '@/bill-common/j4/lines/importCell'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { callApi } from '@/server'

interface SignInAnswer {
  accounts: [{ id: string; loginFlag: string; shopId: string }]
}

async function signIn(): Promise<void> {
  store.SETSTATE({ netAddressX: location.host })
  const { accounts } = await callApi<SignInAnswer>('common.login', {
    data: { username: 'store', password: '123456', deviceId: $qyNative.device.getUuid() },
  })
  const [{ id, shopId, loginFlag }] = accounts
  // Changed in memory only, so that the app at the same address keeps its own sign-in.
  store.$patch({ loginer: { loginerId: id, loginerShopId: shopId, loginFlag } })
}

let signedIn: Promise<void> | undefined

/** Signs in to the practice server once, then runs the request. */
export const inPractice = <Answer>(ask: () => Promise<Answer>): Promise<Answer> =>
  (signedIn ??= signIn()).then(ask)

export interface PracticeGoods {
  id: string
  name: string
  imageUrls: string[]
  spec: string
  unitName: string
  hasAssistUnit: boolean
  assistUnit: string
}

const allGoods = () =>
  inPractice(() => callApi<{ goods: PracticeGoods[] }>('j4common.getGoods').then(({ goods }) => goods))

/** Returns `count` goods: those of the practice server, repeated as often as needed. */
export async function manyGoods(count: number): Promise<PracticeGoods[]> {
  const goods = await allGoods()
  const copies = Array.from({ length: Math.ceil(count / goods.length) }, (_, copy) =>
    goods.map((one) => (copy ? { ...one, id: `${one.id}-${copy}`, name: `${one.name} ${copy}` } : one)),
  )
  return copies.flat().slice(0, count)
}

/** A cell for importing the lines of a receiving bill into another bill. */
export const receivedCell = importCell({
  label: '入库数量：',
  amount: 'busUnitInAmount',
  assistLabel: '辅助数量：',
  seesMoney: () => true,
})

import { importCell } from '@/bill-common/j4/importCell'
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
  // In memory only: the app at this address keeps its own sign-in.
  store.$patch({ loginer: { loginerId: id, loginerShopId: shopId, loginFlag } })
}

let signedIn: Promise<void> | undefined

/** Lets a section of the gallery show data of the practice server. */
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

/** As many goods as asked for: those of the practice server, over and over. */
export async function manyGoods(count: number): Promise<PracticeGoods[]> {
  const goods = await allGoods()
  const copies = Array.from({ length: Math.ceil(count / goods.length) }, (_, copy) =>
    goods.map((one) => (copy ? { ...one, id: `${one.id}-${copy}`, name: `${one.name} ${copy}` } : one)),
  )
  return copies.flat().slice(0, count)
}

/** The cell of received lines that another bill takes over. */
export const receivedCell = importCell({
  label: '入库数量：',
  amount: 'busUnitInAmount',
  assistLabel: '辅助数量：',
  seesMoney: () => true,
})

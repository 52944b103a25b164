import { $qyStateMiddleware } from '@/core/pure/states'
import { refuse } from '@/bill-common/refuse'
import { store } from '@/core/state/store'
import { callApi } from '@/server'

/** An entry chosen from a list. The id 0 is a valid choice. */
export interface Chosen {
  name: string
  id: string | number | null
}

export const nothing: Chosen = { name: '请选择', id: '' }

export const isChosen = (choice?: Chosen) => choice?.id !== '' && choice?.id != null

/** Columns that the user may freeze. */
export const itemOrShop: readonly Chosen[] = [
  { name: '品项名称', id: 'goodName' },
  { name: '机构名称', id: 'shopName' },
]

/** Returns the name for a request: "" in place of "请选择". */
export const nameOf = (choice: Chosen) => (isChosen(choice) ? choice.name : '')

/** Creates entries with nothing chosen. */
export const unchosen = <Pair extends string>(...pairs: Pair[]) =>
  Object.fromEntries(pairs.map((pair) => [pair, nothing])) as Record<Pair, Chosen>

export const userIsOf = (kind: 'shop' | 'center' | 'ent') =>
  $qyStateMiddleware.stateIs('loginerOrganType')(kind)(store.loginer.loginerOrganType)

/** Every user has an organisation, except those of the enterprise. */
export function ownOrganisation(): Chosen | undefined {
  const { loginerShopName, loginerShopId } = store.loginer
  return userIsOf('ent') ? undefined : { name: loginerShopName, id: loginerShopId }
}

export const refillOwnShop = () => {
  const shop = ownOrganisation()
  return shop ? { shop } : {}
}

/** Returns the first entry, for reports that can't open without an organisation. */
export async function firstOf(entries: object[] | undefined): Promise<Chosen> {
  const [first] = (entries ?? []) as Chosen[]
  if (first) return { name: first.name, id: first.id }
  return refuse('当前没有可查询机构', 'fail')
}

export const onlyFirst = { keyword: null, start: 0, size: 1 }

export const defaultShop = async () =>
  ownOrganisation() ?? firstOf(await callApi('reportForm.getShop', onlyFirst))

import { $qyHttp } from '@/server'

/** Reads a list that the answer of a `j4` server holds under `key`. */
export const findEntries = <Entry>(key: string, url: string, data: object = {}): Promise<Entry[]> =>
  $qyHttp.requestGet<Partial<Record<string, Entry[]>>>({ url, data }).then((answer) => answer[key] ?? [])

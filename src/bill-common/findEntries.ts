import { $qyHttp, type RequestFlags } from '@/server'

/** Reads a list that the answer of a `j4` server holds under `key`. */
export const findEntries = <Entry>(
  key: string,
  url: string,
  data: object = {},
  flags?: RequestFlags,
): Promise<Entry[]> =>
  $qyHttp
    .requestGet<Partial<Record<string, Entry[]>>>({ url, data, ...flags })
    .then((answer) => answer[key] ?? [])

import { deepCopy } from '@/core/pure/records'
import { Stopped } from '@/ui/messages'
import type { Choice } from './choices'
import LookupPage from './LookupPage.vue'
import { openPopup, untilOver, whileOnTop } from './popups'
import TickPage from './TickPage.vue'
import { usePagedLookup, type FindEntries, type LookupView } from './usePagedLookup'

export type { LookupPaging } from './usePagedLookup'

export interface Lookup<Entry extends Choice> extends Omit<LookupView, 'list'> {
  find: FindEntries<Entry>
}

const shape = 'panel'

/** Reads the first entries before the page opens. If that fails, it stays closed. */
async function readList<Entry extends Choice>(
  { find, ...view }: Lookup<Entry>,
  emptied?: '',
): Promise<LookupView> {
  const list = usePagedLookup<Choice>(find, emptied)
  await whileOnTop(list.search(null))
  if (list.listError.value) throw new Stopped()
  return { ...view, list }
}

/** Lets the user choose an entry of a server's list. */
export async function lookUp<Entry extends Choice>(lookup: Lookup<Entry>): Promise<Entry> {
  const open = async () => openPopup(LookupPage, await readList(lookup), { shape })
  const entry: Choice = await untilOver(open)
  return entry as Entry
}

interface TickOptions {
  /** Shows the ticked entries, and lets none be changed. */
  disabled?: boolean
  /** The message if nothing is ticked; without it, that is allowed. */
  missing?: string
}

/** Lets the user tick entries of a server's list. `ticked` are ticked at the start. */
export async function tickEntries<Entry extends Choice>(
  lookup: Lookup<Entry>,
  ticked: readonly Entry[] = [],
  options: TickOptions = {},
): Promise<Entry[]> {
  const open = async () => {
    const props = { ...(await readList(lookup, '')), ticked: deepCopy([...ticked]), ...options }
    return openPopup(TickPage, props, { shape })
  }
  const entries: Choice[] = await untilOver(open)
  return entries as Entry[]
}

import { askIfOwn } from '../makeOnce'

/** A picture that the server has stored, or a new one. */
export interface Photo {
  /** The address. For a new picture it is a data address, with the content. */
  imagUrl: string
  type?: 'add'
  /** The file that the user picked. */
  file?: File
}

/** The changes to save: the added pictures, and the addresses of stored ones that were removed. */
export interface PhotoChanges {
  added: Photo[]
  removed: string[]
}

export function photoChanges(
  stored: readonly Photo[] | null | undefined,
  now: readonly Photo[],
): PhotoChanges {
  const kept = new Set(now.map(({ imagUrl }) => imagUrl))
  return {
    added: now.filter(({ type }) => type === 'add'),
    removed: (stored ?? []).map(({ imagUrl }) => imagUrl).filter((address) => !kept.has(address)),
  }
}

/** Returns the pictures that the server has now, with the user's changes. */
const withChanges = (stored: readonly Photo[], { added, removed }: PhotoChanges): Photo[] => [
  ...stored.filter(({ imagUrl }) => !removed.includes(imagUrl)),
  ...added,
]

/** Returns what the user has added or removed since a request that has arrived; undefined if nothing. */
function changesSince(sent: PhotoChanges, { added, removed }: PhotoChanges): PhotoChanges | undefined {
  const rest = {
    added: added.filter(({ imagUrl }) => !sent.added.some((photo) => photo.imagUrl === imagUrl)),
    removed: removed.filter((address) => !sent.removed.includes(address)),
  }
  return rest.added.length || rest.removed.length ? rest : undefined
}

/** Asks about new pictures that the user sees: a colleague may have added them. */
export const areOwnPictures = (): Promise<boolean> => askIfOwn('新增的图片是刚才上传的吗?')

/**
 * Whether a request has arrived that changed the pictures `before` to those of `now`. A request that only
 * removes pictures can be sent again, so it counts as lost.
 */
async function haveArrived(
  { added, removed }: PhotoChanges,
  before: readonly Photo[],
  now: readonly Photo[],
): Promise<boolean> {
  const known = new Set(before.map(({ imagUrl }) => imagUrl))
  const fresh = now.filter(({ imagUrl }) => !known.has(imagUrl))
  const isUndone = now.some(({ imagUrl }) => removed.includes(imagUrl))
  return added.length > 0 && !isUndone && fresh.length >= added.length && areOwnPictures()
}

/**
 * Whether an earlier request, `sent` without an answer, has stored all of the user's `changes`. If it has stored only
 * some, the others are left in `changes`, to be sent now. `show` puts pictures on the screen.
 */
export async function areStored(
  changes: PhotoChanges,
  { sent, before, now }: { sent: PhotoChanges; before: readonly Photo[]; now: readonly Photo[] },
  show: (photos: Photo[]) => void,
): Promise<boolean> {
  show(withChanges(now, changes))
  if (!(await haveArrived(sent, before, now))) return false
  const rest = changesSince(sent, changes)
  if (!rest) return true
  Object.assign(changes, rest)
  show(withChanges(now, rest))
  return false
}

export interface PictureRules {
  /** The allowed file extensions, in lower case. GIF, JPG and PNG are also allowed in upper case. */
  types: readonly string[]
  most: number
}

const MOST_BYTES = 20 * 1024 * 1024

/** Returns why a picture can't be attached. `count`: the pictures that are already there. */
export function pictureRefusal(
  { name, size }: File,
  count: number,
  { types, most }: PictureRules,
): string | undefined {
  const endings = [...types, 'GIF', 'JPG', 'PNG']
  if (!endings.some((ending) => name.endsWith(`.${ending}`))) return `图片类型必须是.${types.join()}中的一种`
  if (count >= most) return `最多可上传${most}张图片!`
  if (size > MOST_BYTES) return '文件超过了允许大小20480KB!'
  return undefined
}

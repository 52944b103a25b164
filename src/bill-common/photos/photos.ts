/** A stored picture with the server's fields, or one that was added here and is not stored yet. */
export interface Photo {
  /** An address; of a new picture its content, as a data address. */
  imagUrl: string
  type?: 'add'
  /** The file that the user picked. */
  file?: File
}

/** What a save has to do: the pictures that were added, and the addresses of the stored ones that are gone. */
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

/** Whether the server has made the changes, by what it held `before` and what it holds `now`. */
export function hasTaken(
  { added, removed }: PhotoChanges,
  before: readonly Photo[],
  now: readonly Photo[],
): boolean {
  const known = new Set(before.map(({ imagUrl }) => imagUrl))
  const isNew = ({ imagUrl }: Photo) => !known.has(imagUrl)
  return !now.some(({ imagUrl }) => removed.includes(imagUrl)) && now.filter(isNew).length >= added.length
}

export interface PictureRules {
  /** The endings of the files' names, in small letters; the old ones count in capitals too. */
  types: readonly string[]
  most: number
}

const MOST_BYTES = 20 * 1024 * 1024

/** Why a picture cannot be attached beside those that are there. */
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

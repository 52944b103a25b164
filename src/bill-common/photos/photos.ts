import { isOwn } from '../makeOnce'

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

/**
 * Whether the server has made the changes, judging by its pictures `before` and `now`. New pictures may be a
 * colleague's, so `show` shows them, and the user is asked.
 */
export async function hasTaken(
  { added, removed }: PhotoChanges,
  before: readonly Photo[],
  now: readonly Photo[],
  show: () => void,
): Promise<boolean> {
  const known = new Set(before.map(({ imagUrl }) => imagUrl))
  const isNew = ({ imagUrl }: Photo) => !known.has(imagUrl)
  if (now.some(({ imagUrl }) => removed.includes(imagUrl)) || now.filter(isNew).length < added.length)
    return false
  if (!added.length) return true
  show()
  return isOwn('新增的图片是刚才上传的吗?')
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

import { askIfOwn, makeOnce } from '../makeOnce'
import { refuse } from '../refuse'

/** A picture that the server has stored, or a new one. */
export interface Photo {
  /** The address. For a new picture it is a data address, with the content. */
  imagUrl: string
  type?: 'add'
  /** The file that the user picked. */
  file?: File
}

/** A line, or the attachments of a bill. */
export interface PhotoHolder {
  images?: Photo[] | null
}

/** The changes to save: the added pictures, and the addresses of stored ones that were removed. */
export interface PhotoChanges {
  added: Photo[]
  removed: string[]
}

const has = (photos: readonly Photo[], { imagUrl }: Photo) =>
  photos.some((photo) => photo.imagUrl === imagUrl)

/** Returns how the pictures on the screen differ from the stored ones; undefined if they don't. */
export function photoChanges(stored: PhotoHolder, { images }: PhotoHolder): PhotoChanges | undefined {
  const now = images ?? []
  const added = now.filter(({ type }) => type === 'add')
  const removed = (stored.images ?? []).filter((photo) => !has(now, photo)).map(({ imagUrl }) => imagUrl)
  return added.length || removed.length ? { added, removed } : undefined
}

/** Asks about new pictures that the user sees: a colleague may have added them. */
export const areOwnPictures = (): Promise<boolean> => askIfOwn('新增的图片是刚才上传的吗?')

interface PhotoRequests<Answer> {
  read(): Promise<Photo[]>
  send(changes: PhotoChanges): Promise<Answer>
}

const none: PhotoChanges = { added: [], removed: [] }

/**
 * Stores how the pictures `edited` on the screen differ from the `stored` ones. After a lost answer it first shows what
 * the server has, and sends only what is missing there. Returns null if nothing is.
 */
export function storePhotos<Answer extends object>(
  name: string,
  stored: PhotoHolder,
  edited: PhotoHolder,
  { read, send }: PhotoRequests<Answer>,
): Promise<Answer | null> {
  /** The server has stored pictures that the user has removed from the screen since. */
  let isToCheck = false
  return makeOnce(name, undefined, {
    async look() {
      if (isToCheck) refuse('图片已更新，请核对后再保存')
      return { edited, before: stored.images ?? [], ...(photoChanges(stored, edited) ?? none) }
    },
    send: (_sent, changes): Promise<Answer | null> => send(changes),
    async find(_sent, earlier) {
      const changes = photoChanges(stored, edited) ?? none
      stored.images = await read()
      const kept = stored.images.filter(({ imagUrl }) => !changes.removed.includes(imagUrl))
      edited.images = [...kept, ...changes.added]

      const { added, removed } = earlier
      const left = added.filter((photo) => has(changes.added, photo))
      // On a page that was opened since, other pictures have nothing to do with the earlier ones.
      const isSamePage = earlier.edited === edited
      const fresh = stored.images.filter((photo) => !has(earlier.before, photo))
      const isUndone = stored.images.some(({ imagUrl }) => removed.includes(imagUrl))
      // A request that only removes pictures can be sent again, so it counts as lost.
      const mayBeOwn = added.length > 0 && fresh.length >= added.length && !isUndone
      if (mayBeOwn && (isSamePage || left.length) && (await areOwnPictures())) {
        edited.images = edited.images.filter((photo) => !has(left, photo))
        isToCheck = isSamePage && left.length < added.length
      }
      return isToCheck || photoChanges(stored, edited) ? undefined : null
    },
  })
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

import { askIfOwn, makeOnce, settle } from '../makeOnce'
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
const without = (photos: readonly Photo[], others: readonly Photo[]) =>
  photos.filter((photo) => !has(others, photo))

/** Returns how the pictures on the screen differ from the stored ones; undefined if they don't. */
export function photoChanges(stored: PhotoHolder, { images }: PhotoHolder): PhotoChanges | undefined {
  const now = images ?? []
  const added = now.filter(({ type }) => type === 'add')
  const removed = without(stored.images ?? [], now).map(({ imagUrl }) => imagUrl)
  return added.length || removed.length ? { added, removed } : undefined
}

/** Asks about new pictures that the user sees: a colleague may have added them. */
export const areOwnPictures = (): Promise<boolean> => askIfOwn('新增的图片是刚才上传的吗?')

interface PhotoRequests<Answer> {
  read(): Promise<Photo[]>
  send(changes: PhotoChanges): Promise<Answer>
}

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
  const changes = (): PhotoChanges => photoChanges(stored, edited) ?? { added: [], removed: [] }
  return makeOnce(name, undefined, {
    look: async () => ({ edited, before: stored.images ?? [], ...changes() }),
    send: (_sent, upload): Promise<Answer | null> => send(upload),
    async find(_sent, upload) {
      const { added, removed } = changes()
      stored.images = await read()
      const kept = stored.images.filter(({ imagUrl }) => !removed.includes(imagUrl))
      edited.images = [...kept, ...added]

      const fresh = without(kept, upload.before)
      const isUndone = stored.images.some(({ imagUrl }) => upload.removed.includes(imagUrl))
      if (fresh.length && !isUndone) {
        const left = upload.added.filter((photo) => has(added, photo))
        if (left.length && (await areOwnPictures())) edited.images = without(edited.images, left)
        // The user has removed a picture that may be stored now, and only he can tell which one it is. On a page that was
        // opened since, he has removed none of them.
        if (upload.edited === edited && left.length < upload.added.length) {
          settle(name)
          refuse('图片已更新，请核对后再保存')
        }
      }
      return photoChanges(stored, edited) ? undefined : null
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

import { reactive } from 'vue'
import { $qyBaseApi, $qyHttp } from '@/server'
import type { BillLine } from '../lines'
import { makeOnce } from '../makeOnce'
import type { OwnRow } from '@/ui/rows/rows'
import { areStored, photoChanges, type Photo, type PhotoChanges } from './photos'
import PhotoStrip from './PhotoStrip.vue'

interface PhotoLine {
  id?: string
  images?: Photo[] | null
}

/** The row for a line's photos in its editor. The server only stores photos of saved lines. */
export const photoRow = <Line extends PhotoLine>(
  options: Pick<OwnRow<Line>, 'shown' | 'disabled'> = {},
): OwnRow<Line> => ({
  kind: 'own',
  label: 'photos',
  component: PhotoStrip,
  disabled: options.disabled,
  shown: (line) => Boolean(line.id) && (options.shown?.(line) ?? true),
  bind: (line) => ({
    photos: line.images ?? [],
    'onUpdate:photos': (photos: Photo[]) => (line.images = photos),
  }),
})

/** Keeps the photos of an edited copy when its other changes are dropped, because photos are stored at once. */
export function keepPhotos(lines: readonly BillLine[], copies: readonly BillLine[]): void {
  for (const line of lines as readonly (BillLine & PhotoLine)[]) {
    const copy: (BillLine & PhotoLine) | undefined = copies.find(({ uuid }) => uuid === line.uuid)
    if (copy?.images) line.images = copy.images
  }
}

const pathOf = (id: string) => `/upload/detailId/${id}/uploadDetailPicturesMultipleWithMaxCount`

interface Stored {
  storeBillImags?: Photo[]
}

/**
 * Stores the photos of an edited copy, for `editLineCopy`. It sends only what differs from the line, and takes
 * over what the server has stored.
 */
export async function savePhotos(line: PhotoLine, copy: PhotoLine, path = pathOf): Promise<void> {
  const { id } = copy
  const changes = photoChanges(line.images, copy.images ?? [])
  if (!id || (!changes.added.length && !changes.removed.length)) return

  const url = $qyBaseApi.url + path(id)
  const send = ({ added, removed }: PhotoChanges) =>
    $qyHttp.requestPost<Stored>({
      url,
      data: { 'input_files[]': added.map(({ imagUrl }) => imagUrl), del_filename: removed },
    })
  const { storeBillImags } = await makeOnce(url, changes, {
    look: async () => line.images ?? [],
    send,
    async find(sent, before) {
      // A request without changes returns the stored photos.
      const stored = await send({ added: [], removed: [] })
      line.images = stored.storeBillImags ?? []
      // Reactive, since the editor shows the copy.
      const show = (images: Photo[]) => (reactive(copy).images = images)
      return (await areStored(changes, { sent, before, now: line.images }, show)) ? stored : undefined
    },
  })
  copy.images = storeBillImags ?? []
}

import { reactive } from 'vue'
import { $qyBaseApi, $qyHttp } from '@/server'
import type { BillLine } from '../lines'
import { isUnsettled } from '../makeOnce'
import type { OwnRow } from '@/ui/rows/rows'
import { photoChanges, storePhotos, type Photo, type PhotoChanges, type PhotoHolder } from './photos'
import PhotoStrip from './PhotoStrip.vue'

interface PhotoLine extends PhotoHolder {
  id?: string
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
  if (!copy.id) return
  const url = $qyBaseApi.url + path(copy.id)
  if (!photoChanges(line, copy) && !isUnsettled(url)) return

  const send = ({ added, removed }: PhotoChanges) =>
    $qyHttp.requestPost<Stored>({
      url,
      data: { 'input_files[]': added.map(({ imagUrl }) => imagUrl), del_filename: removed },
    })
  // A request without changes returns the stored photos.
  const read = () => send({ added: [], removed: [] }).then(({ storeBillImags }) => storeBillImags ?? [])
  // Reactive, since the editor shows the copy.
  const answer = await storePhotos(url, line, reactive(copy), { read, send })
  if (answer) copy.images = answer.storeBillImags ?? []
}

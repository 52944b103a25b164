import { $qyBaseApi, $qyHttp } from '@/server'
import type { OwnRow } from '../rows/rows'
import { photoChanges, type Photo } from './photos'
import PhotoStrip from './PhotoStrip.vue'

interface PhotoLine {
  id?: string
  images?: Photo[] | null
}

/** The photos of a line, as a row of its editor. The server keeps photos of saved lines only. */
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

const pathOf = (id: string) => `/upload/detailId/${id}/uploadDetailPicturesMultipleWithMaxCount`

/**
 * Stores the photos of an edited copy, for `editLineCopy`. It sends what differs from the line, if
 * anything does, and takes over what the server made of it.
 */
export async function savePhotos(line: PhotoLine, copy: PhotoLine, path = pathOf): Promise<void> {
  const { added, removed } = photoChanges(line.images, copy.images ?? [])
  if (!copy.id || (!added.length && !removed.length)) return
  const { storeBillImags } = await $qyHttp.requestPost<{ storeBillImags?: Photo[] }>({
    url: $qyBaseApi.url + path(copy.id),
    data: { 'input_files[]': added.map(({ imagUrl }) => imagUrl), del_filename: removed },
  })
  copy.images = storeBillImags ?? []
}

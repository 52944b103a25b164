import { expect, test, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { savePhotos } from './linePhotos'

test('sends only what has changed in the photos of a saved line', async () => {
  const kept = { imagUrl: 'kept.jpg' }
  const line = { id: 'line1', images: [kept, { imagUrl: 'gone.jpg' }] }
  const stored = [kept, { imagUrl: 'new.jpg' }]
  const post = vi.spyOn($qyHttp, 'requestPost').mockResolvedValue({ storeBillImags: stored })

  await savePhotos(line, { ...line })
  await savePhotos({}, { images: [{ imagUrl: 'data:new', type: 'add' }] })
  expect(post).not.toHaveBeenCalled()

  const copy = { ...line, images: [kept, { imagUrl: 'data:new', type: 'add' as const }] }
  await savePhotos(line, copy)
  expect(post).toHaveBeenCalledExactlyOnceWith({
    url: '/mbapi/upload/detailId/line1/uploadDetailPicturesMultipleWithMaxCount',
    data: { 'input_files[]': ['data:new'], del_filename: ['gone.jpg'] },
  })
  expect(copy.images).toBe(stored)
})

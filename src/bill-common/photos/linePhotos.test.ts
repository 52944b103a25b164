import { expect, test, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { showConfirm, Stopped } from '@/ui/messages'
import { savePhotos } from './linePhotos'
import type { Photo } from './photos'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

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

test("sends a photo again that never arrived, although a colleague's did", async () => {
  const [theirs, mine] = [{ imagUrl: 'theirs.jpg' }, { imagUrl: 'data:mine', type: 'add' as const }]
  const copy = { id: 'line2', images: [mine] }
  const lost = { code: 5000 }
  const post = vi.spyOn($qyHttp, 'requestPost').mockReset().mockRejectedValueOnce(lost)
  await expect(savePhotos({ id: 'line2' }, copy)).rejects.toBe(lost)

  post.mockResolvedValueOnce({ storeBillImags: [theirs] })
  post.mockResolvedValueOnce({ storeBillImags: [theirs, { imagUrl: 'mine.jpg' }] })
  vi.mocked(showConfirm).mockImplementationOnce(async () => {
    expect(copy.images).toEqual([theirs, mine])
    throw new Stopped()
  })
  await savePhotos({ id: 'line2' }, copy)
  expect(post.mock.lastCall?.[0].data).toMatchObject({ 'input_files[]': ['data:mine'] })
  expect(copy.images).toEqual([theirs, { imagUrl: 'mine.jpg' }])
})

test('sends a photo that was added after an upload without an answer, and no other one again', async () => {
  const photo = (imagUrl: string): Photo => ({ imagUrl, type: 'add' })
  const [one, two] = [{ imagUrl: '1.jpg' }, { imagUrl: '2.jpg' }]
  const line = { id: 'line3', images: [] }
  const copy = { id: 'line3', images: [photo('data:1')] }
  const lost = { code: 5000 }
  const post = vi.spyOn($qyHttp, 'requestPost').mockReset().mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)

  copy.images.push(photo('data:2'))
  post.mockResolvedValueOnce({ storeBillImags: [one] }).mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)
  expect(post.mock.lastCall?.[0].data).toEqual({ 'input_files[]': ['data:2'], del_filename: [] })
  expect(copy.images).toEqual([one, photo('data:2')])

  post.mockResolvedValueOnce({ storeBillImags: [one, two] })
  await savePhotos(line, copy)
  expect([post.mock.calls.length, copy.images]).toEqual([4, [one, two]])
})

test('shows a photo again that the user has removed after an upload without an answer', async () => {
  const wrong = { imagUrl: 'wrong.jpg' }
  const line = { id: 'line4', images: [] }
  const copy = { id: 'line4', images: [{ imagUrl: 'data:wrong', type: 'add' as const }] as Photo[] }
  const lost = { code: 5000 }
  const post = vi.spyOn($qyHttp, 'requestPost').mockReset().mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)

  copy.images = []
  post.mockResolvedValueOnce({ storeBillImags: [wrong] }).mockResolvedValueOnce({ storeBillImags: [] })
  await expect(savePhotos(line, copy)).rejects.toBeInstanceOf(Stopped)
  expect(copy.images).toEqual([wrong])

  copy.images = []
  await savePhotos(line, copy)
  expect(post.mock.lastCall?.[0].data).toEqual({ 'input_files[]': [], del_filename: ['wrong.jpg'] })
})

test('keeps one of both if a photo was shown twice after an upload without an answer', async () => {
  const [stored, again] = [{ imagUrl: '1.jpg' }, { imagUrl: '2.jpg' }]
  const added: Photo = { imagUrl: 'data:1', type: 'add' }
  const line = { id: 'line5', images: [] }
  const copy = { id: 'line5', images: [added] as Photo[] }
  const lost = { code: 5000 }
  const post = vi.spyOn($qyHttp, 'requestPost').mockReset().mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)

  post.mockResolvedValueOnce({ storeBillImags: [stored] })
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped(true))
  await expect(savePhotos(line, copy)).rejects.toBeInstanceOf(Stopped)
  expect(copy.images).toEqual([stored, added])

  copy.images = [added]
  post.mockResolvedValueOnce({ storeBillImags: [stored] }).mockResolvedValueOnce({ storeBillImags: [again] })
  await savePhotos(line, copy)
  expect(post.mock.lastCall?.[0].data).toEqual({ 'input_files[]': ['data:1'], del_filename: ['1.jpg'] })
  expect(copy.images).toEqual([again])
})

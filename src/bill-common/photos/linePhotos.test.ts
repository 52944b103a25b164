import { expect, test, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { showConfirm, Stopped } from '@/ui/messages'
import { savePhotos } from './linePhotos'
import type { Photo } from './photos'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

const lost = { code: 5000 }
const added = (imagUrl: string): Photo => ({ imagUrl, type: 'add' })

/** Saves the photos of `copy`, and loses the answer. */
async function loseAnswer(copy: { id: string; images: Photo[] }, line: object = { id: copy.id }) {
  const post = vi.spyOn($qyHttp, 'requestPost').mockReset().mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)
  return post
}

test('sends only what has changed in the photos of a saved line', async () => {
  const kept = { imagUrl: 'kept.jpg' }
  const line = { id: 'line1', images: [kept, { imagUrl: 'gone.jpg' }] }
  const stored = [kept, { imagUrl: 'new.jpg' }]
  const post = vi.spyOn($qyHttp, 'requestPost').mockResolvedValue({ storeBillImags: stored })

  await savePhotos(line, { ...line })
  await savePhotos({}, { images: [added('data:new')] })
  expect(post).not.toHaveBeenCalled()

  const copy = { ...line, images: [kept, added('data:new')] }
  await savePhotos(line, copy)
  expect(post).toHaveBeenCalledExactlyOnceWith({
    url: '/mbapi/upload/detailId/line1/uploadDetailPicturesMultipleWithMaxCount',
    data: { 'input_files[]': ['data:new'], del_filename: ['gone.jpg'] },
  })
  expect(copy.images).toBe(stored)
})

test("sends a photo again that never arrived, although a colleague's did", async () => {
  const [theirs, mine] = [{ imagUrl: 'theirs.jpg' }, added('data:mine')]
  const copy = { id: 'line2', images: [mine] }
  const post = await loseAnswer(copy)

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
  const [one, two] = [{ imagUrl: '1.jpg' }, { imagUrl: '2.jpg' }]
  const line = { id: 'line3', images: [] }
  const copy = { id: 'line3', images: [added('data:1')] }
  const post = await loseAnswer(copy, line)

  copy.images.push(added('data:2'))
  post.mockResolvedValueOnce({ storeBillImags: [one] }).mockRejectedValueOnce(lost)
  await expect(savePhotos(line, copy)).rejects.toBe(lost)
  expect(post.mock.lastCall?.[0].data).toEqual({ 'input_files[]': ['data:2'], del_filename: [] })
  expect(copy.images).toEqual([one, added('data:2')])

  post.mockResolvedValueOnce({ storeBillImags: [one, two] })
  await savePhotos(line, copy)
  expect([post.mock.calls.length, copy.images]).toEqual([4, [one, two]])
})

test('sends no photo again if a colleague has removed another one of an upload without an answer', async () => {
  const copy = { id: 'line4', images: [added('data:1'), added('data:2')] }
  const post = await loseAnswer(copy)
  const left = [{ imagUrl: '1.jpg' }]
  post.mockResolvedValueOnce({ storeBillImags: left })
  await savePhotos({ id: 'line4' }, copy)
  expect([post.mock.calls.length, copy.images]).toEqual([2, left])
})

test('shows a photo again that the user has removed after an upload without an answer', async () => {
  const wrong = { imagUrl: 'wrong.jpg' }
  const line = { id: 'line5', images: [] }
  const copy = { id: 'line5', images: [added('data:wrong')] }
  const post = await loseAnswer(copy, line)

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
  const line = { id: 'line6', images: [] }
  const copy = { id: 'line6', images: [added('data:1')] }
  const post = await loseAnswer(copy, line)

  post.mockResolvedValueOnce({ storeBillImags: [stored] })
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped(true))
  await expect(savePhotos(line, copy)).rejects.toBeInstanceOf(Stopped)
  expect(copy.images).toEqual([stored, added('data:1')])

  copy.images = [added('data:1')]
  post.mockResolvedValueOnce({ storeBillImags: [stored] }).mockResolvedValueOnce({ storeBillImags: [again] })
  await savePhotos(line, copy)
  expect(post.mock.lastCall?.[0].data).toEqual({ 'input_files[]': ['data:1'], del_filename: ['1.jpg'] })
  expect(copy.images).toEqual([again])
})

import { expect, test, vi } from 'vitest'
import { usePagedLookup } from './usePagedLookup'

test('asks for further pages of the text that was searched last', async () => {
  const find = vi.fn(async (_keyword: string | null, { start }: { start: number }) =>
    Array.from({ length: start ? 7 : 50 }, (_, index) => ({ id: start + index })),
  )
  const { search, loadMore, data, loadFinished } = usePagedLookup(find)
  await search(null)
  await search('菜')
  await loadMore()
  expect(find.mock.calls).toEqual([
    [null, { start: 0, size: 50 }],
    ['菜', { start: 0, size: 50 }],
    ['菜', { start: 50, size: 50 }],
  ])
  expect([data.value.length, loadFinished.value]).toEqual([57, true])
})

test.each([
  [undefined, null],
  ['' as const, ''],
])('after the first answer, no text (%j) is sent as %j', async (emptied, sent) => {
  const find = vi.fn(async (_keyword: string | null, { start, size }: { start: number; size: number }) =>
    Array.from({ length: size }, (_, index) => ({ id: start + index })),
  )
  const { search, loadMore } = usePagedLookup(find, emptied)
  await search(null)
  await loadMore()
  await search('菜')
  await search('')
  expect(find.mock.calls.map(([keyword]) => keyword)).toEqual([null, sent, '菜', sent])
})

test.each([
  [49, false],
  [50, true],
  [51, false],
])("takes %i entries for a single page if `find` doesn't read the paging", async (length, isFullPage) => {
  const { search, data, loadFinished, isCut } = usePagedLookup(async () =>
    Array.from({ length }, (_, id) => ({ id })),
  )
  await search(null)
  expect([data.value.length, loadFinished.value, isCut.value]).toEqual([length, true, isFullPage])
})

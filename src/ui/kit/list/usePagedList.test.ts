import { expect, test } from 'vitest'
import { usePagedList } from './usePagedList'

/** A list on a server whose requests the test answers, in any order. */
function setUp() {
  const requests: {
    start: number
    answer: (rows: string[] | null) => Promise<void>
    refuse: () => Promise<void>
  }[] = []
  const settled = () => new Promise<void>((resolve) => setTimeout(resolve))
  const list = usePagedList<string>(
    (start) =>
      new Promise((resolve, reject) => {
        requests.push({
          start,
          answer: (rows) => (resolve(rows), settled()),
          refuse: () => (reject({ code: 5000 }), settled()),
        })
      }),
    2,
  )
  return { list, requests }
}

test('pages load until one has fewer rows than asked for', async () => {
  const { list, requests } = setUp()
  void list.reload()
  void list.loadMore()
  expect(requests).toHaveLength(1)
  // Two goods make three rows: one of them has two units.
  await requests[0]?.answer(['a', 'a*', 'b'])
  expect(list.loadFinished.value).toBe(false)

  void list.loadMore()
  expect(requests[1]?.start).toBe(2)
  await requests[1]?.answer(['c'])
  expect(list.data.value).toEqual(['a', 'a*', 'b', 'c'])
  expect(list.loadFinished.value).toBe(true)
})

test('a page that only repeats known rows ends the list', async () => {
  const { list, requests } = setUp()
  void list.reload()
  await requests[0]?.answer(['a', 'b'])
  void list.loadMore()
  await requests[1]?.answer(['b', 'c'])
  expect(list.loadFinished.value).toBe(false)
  void list.loadMore()
  await requests[2]?.answer(['b', 'c'])
  expect([list.data.value, list.loadFinished.value]).toEqual([['a', 'b', 'b', 'c'], true])
})

test('readAgain fetches all loaded pages again, and does not count as a new search', async () => {
  const { list, requests } = setUp()
  void list.reload()
  await requests[0]?.answer(['a', 'b'])
  void list.loadMore()
  await requests[1]?.answer(['c', 'd'])

  void list.readAgain()
  await requests[3]?.answer(['C', 'D'])
  expect(list.data.value).toEqual(['a', 'b', 'c', 'd'])
  await requests[2]?.answer(['A', 'B'])
  expect([list.data.value, list.searches.value]).toEqual([['A', 'B', 'C', 'D'], 1])
  void list.loadMore()
  expect(requests.map(({ start }) => start)).toEqual([0, 2, 0, 2, 4])

  // After a failure, the next try fetches as many pages.
  void list.readAgain()
  await requests[5]?.refuse()
  void list.loadMore()
  expect(requests.slice(7).map(({ start }) => start)).toEqual([0, 2])
})

test('a late response to an old search is dropped', async () => {
  const { list, requests } = setUp()
  void list.reload()
  await requests[0]?.answer(['a', 'b'])
  void list.loadMore()
  void list.reload()
  await requests[1]?.answer(['old'])
  expect(list.loading.value).toBe(true)
  await requests[2]?.answer(['new'])
  expect(list.data.value).toEqual(['new'])
  void list.reload()
  await requests[3]?.answer(null)
  expect([list.data.value, list.loadFinished.value, list.listError.value]).toEqual([[], true, false])
})

test('a failed request ends the loading state, keeps the rows, and is repeated at the next try', async () => {
  const { list, requests } = setUp()
  void list.reload()
  await requests[0]?.answer(['a', 'b'])

  void list.loadMore()
  await requests[1]?.refuse()
  expect([list.loading.value, list.listError.value]).toEqual([false, true])
  void list.loadMore()
  expect([requests[2]?.start, list.listError.value]).toEqual([2, false])

  list.refreshing.value = true
  void list.reload()
  await requests[3]?.refuse()
  expect([list.refreshing.value, list.data.value]).toEqual([false, ['a', 'b']])
  void list.loadMore()
  expect(requests[4]?.start).toBe(0)
})

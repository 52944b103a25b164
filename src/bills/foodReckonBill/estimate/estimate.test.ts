import { expect, it, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { findEstimate, joinEstimates, setHouse, sumOf, type GoodsDay, type RawLine } from './estimate'

it("shows goods that aren't needed on any day", async () => {
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({ foodDTOData: [{ goods: { id: 'g' }, details: null }] })
  const [line] = await findEstimate('b')
  expect(line && sumOf(line.raw, 'goodsCount')).toBe(0)
})

it('puts back no amount of others with a new warehouse, and names what both have changed', () => {
  const withDay = (day: Partial<GoodsDay>): RawLine[] => [
    { uuid: '', raw: { goods: { name: 'Rice' }, details: [{ reckonDate: 1, customizeCount: 5, ...day }] } },
  ]
  const [lines, theirs] = [withDay({}), withDay({ customizeCount: 8 })]
  lines.forEach((line) => setHouse(line, { id: 'cold' }))
  expect(joinEstimates(lines, { read: withDay({}), theirs })).toEqual([])
  expect(lines[0]?.raw.details).toMatchObject([{ customizeCount: 8, house: { id: 'cold' } }])
  const typed = withDay({ customizeCount: 7, changeType: 'edit' })
  expect(joinEstimates(typed, { read: withDay({}), theirs })).toEqual(['Rice 8'])
  expect(typed[0]?.raw.details).toMatchObject([{ customizeCount: 7 }])

  // The 8 are the user's own, from a save without an answer. He has typed the first amount again since.
  const back = withDay({ changeType: 'edit' })
  expect(joinEstimates(back, { read: withDay({}), sent: theirs, theirs })).toEqual([])
  expect(back[0]?.raw.details).toMatchObject([{ customizeCount: 5 }])
})

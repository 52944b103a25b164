import { describe, expect, it } from 'vitest'
import {
  changesOf,
  clearLines,
  giveKeys,
  groupLines,
  liveLines,
  markEdited,
  joinPicked,
  removeLine,
  removeLines,
  replaceHouse,
  type BillLine,
} from './lines'

interface Line extends BillLine {
  amount?: number
  batchCode?: string
  house?: { id: string }
}

const saved = (uuid: string, more: Partial<Line> = {}): Line => ({
  uuid,
  id: `id-${uuid}`,
  goodsDTO: { id: 'rice' },
  unitDTO: { id: 'bag' },
  ...more,
})
const added = (uuid: string, more: Partial<Line> = {}): Line => ({
  ...saved(uuid, more),
  id: '',
  changeType: 'add',
})
const marks = (lines: Line[]) => lines.map(({ uuid, changeType }) => `${uuid}:${changeType ?? ''}`)

describe('the lines of a bill', () => {
  it('are told apart by their keys, not by their goods', () => {
    const lines = [saved('a', { changeType: 'del' }), added('b')]
    removeLine(lines, { ...added('b') })
    expect(marks(lines)).toEqual(['a:del'])
  })

  it('get keys of their own at each reading', () => {
    const lines = giveKeys([saved(''), saved('')])
    expect(new Set(lines.map(({ uuid }) => uuid)).size).toBe(2)
  })

  it('stay marked "del" when removed if they were saved, and vanish otherwise', () => {
    const lines = [saved('a'), added('b'), saved('c'), added('d')]
    removeLines(lines, ({ uuid }) => uuid !== 'd')
    expect(marks(lines)).toEqual(['a:del', 'c:del', 'd:add'])
    expect(marks(liveLines(lines))).toEqual(['d:add'])
    expect(marks(clearLines(lines))).toEqual(['a:del', 'c:del'])
  })

  it('are sent by their marks, and an edit keeps "add" and "del"', () => {
    const lines = [saved('a'), saved('b'), added('c'), saved('d', { changeType: 'del' })]
    for (const line of lines.slice(1)) markEdited(line)
    const { detailAdd, detailMdf, detailDel } = changesOf(lines)
    expect([detailAdd, detailMdf, detailDel].map((list) => marks(list ?? []))).toEqual([
      ['c:add'],
      ['b:edit'],
      ['d:del'],
    ])
    expect(changesOf([saved('a')])).toEqual({ detailAdd: null, detailMdf: null, detailDel: null })
  })

  it('are grouped in the order of their first lines', () => {
    const lines = [saved('a', { house: { id: '2' } }), saved('b', { house: { id: '1' } })]
    const groups = groupLines([...lines, saved('c', { house: { id: '2' } })], ({ house }) => house)
    expect(groups.map(({ house, lines }) => [house.id, ...lines.map(({ uuid }) => uuid)])).toEqual([
      ['2', 'a', 'c'],
      ['1', 'b'],
    ])
    expect(groupLines(lines, () => null)).toHaveLength(1)

    const place = (id: string) =>
      marks(replaceHouse(lines, ({ house }) => house, { id }, [added('x', { house: { id } })]))
    expect([place('2'), place('9')]).toEqual([
      ['x:add', 'b:'],
      ['a:', 'b:', 'x:add'],
    ])
  })
})

describe('picked lines', () => {
  const batch = { batchCode: 'B1' }
  it.each<[string, Line[], Line[], string[]]>([
    [
      'replace the line they were made of, in another unit too',
      [saved('a')],
      [saved('a', { unitDTO: { id: 'kg' }, changeType: 'edit' })],
      ['a:edit'],
    ],
    ['leave another batch alone', [saved('a', batch)], [added('b')], ['b:add', 'a:']],
    ['stand beside a line without a batch', [added('a')], [added('b')], ['b:add', 'a:add']],
    [
      'have a saved line of their batch deleted',
      [saved('a', batch)],
      [added('b', batch)],
      ['b:add', 'a:del'],
    ],
    ['drop an unsaved one', [added('a', batch)], [added('b', batch)], ['b:add']],
    [
      'replace nothing once they are removed',
      [added('a', batch)],
      [saved('b', { ...batch, changeType: 'del' })],
      ['b:del', 'a:add'],
    ],
  ])('%s', (_name, held, picked, result) => {
    expect(marks(joinPicked(held, picked))).toEqual(result)
  })
})

import { describe, expect, it } from 'vitest'
import type { BillLine } from '../lines'
import { createSelection } from './selection'

interface Line extends BillLine {
  amount: number | string
}

const line = (uuid: string, goods: string, more: Partial<Line> = {}): Line => ({
  uuid,
  goodsDTO: { id: goods },
  amount: 5,
  ...more,
})
const saved = (uuid: string, goods: string, more: Partial<Line> = {}) =>
  line(uuid, goods, { id: `id-${uuid}`, ...more })

const open = (given: Line[], { mayDelete = true, revives = false, keepsZero = false } = {}) => {
  const rules = { amount: 'amount', mayDelete: () => mayDelete, revives, keepsZero } as const
  const selection = createSelection<Line>(given, rules)
  const type = (row: Line, amount: string) => selection.file(Object.assign(row, { amount }))
  const result = () => selection.lines.map(({ id, amount, changeType }) => [id ?? 'new', amount, changeType])
  return { ...selection, type, result }
}

describe('the lines of a goods picker', () => {
  it('keep the mark of a new line, however often it is edited and found again', () => {
    const { rowFor, type, result } = open([])
    const row = rowFor(line('', 'rice'))
    expect(row.amount).toBe('0')
    type(row, '3')
    type(rowFor(line('', 'rice')), '4')
    expect(result()).toEqual([['new', 4, 'add']])
    type(row, '0')
    expect(result()).toEqual([])
    type(row, '2')
    expect(result()).toEqual([['new', 2, 'add']])
  })

  it('show a number where the server has sent an amount as text', () => {
    expect(open([saved('a', 'rice', { amount: '8.00' })]).rowFor(line('', 'rice')).amount).toBe(8)
  })

  it('keep a picked line that is set back to 0, where the family wants it', () => {
    const { rowFor, type, result } = open([], { keepsZero: true })
    const row = rowFor(line('', 'rice'))
    type(row, '0')
    expect(result()).toEqual([])
    type(row, '3')
    type(row, '0')
    expect(result()).toEqual([['new', 0, 'add']])
  })

  it('delete a saved line at 0, and restore it when an amount follows', () => {
    const { rowFor, type, result } = open([saved('a', 'rice')])
    const row = rowFor(line('', 'rice'))
    type(row, '0')
    expect(result()).toEqual([['id-a', 0, 'del']])
    type(row, '7')
    expect(result()).toEqual([['id-a', 7, 'edit']])
  })

  it('set a saved line back to 1 for a user who may not delete it', () => {
    const { rowFor, type, result } = open([saved('a', 'rice')], { mayDelete: false })
    expect(type(rowFor(line('', 'rice')), '0')).toBe('当前没有删除品项权限')
    expect(result()).toEqual([['id-a', 1, 'edit']])
  })

  it('let the family build the row of removed goods, and leave them removed at 0', () => {
    const selection = createSelection<Line>([saved('a', 'rice', { changeType: 'del' })], {
      amount: 'amount',
      mayDelete: () => true,
      revives: (removed, { unitDTO }) => ({ ...removed, unitDTO }),
    })
    const row = selection.rowFor(line('', 'rice', { unitDTO: { name: 'bag' } }))
    selection.file(row)
    expect(selection.lines).toMatchObject([{ amount: 5, changeType: 'del' }])
    selection.file(Object.assign(row, { amount: '2' }))
    expect(selection.lines).toMatchObject([
      { id: 'id-a', amount: 2, changeType: 'edit', unitDTO: { name: 'bag' } },
    ])
  })

  it.each([
    [
      false,
      [
        ['id-a', 5, 'del'],
        ['new', 3, 'add'],
      ],
    ],
    [true, [['id-a', 3, 'edit']]],
  ])('restore the line of removed goods, or add another one (revives: %s)', (revives, lines) => {
    const { rowFor, type, result } = open([saved('a', 'rice', { changeType: 'del' })], { revives })
    const row = rowFor(line('', 'rice'))
    expect(row.amount).toBe('0')
    type(row, '3')
    expect(result()).toEqual(lines)
  })

  it('restore removed goods at the present price, and add required goods with the money 0', () => {
    type Priced = Line & { price: number; money?: number; must?: boolean }
    const removed: Priced = { ...saved('a', 'rice', { changeType: 'del' }), price: 3, money: 15 }
    const { lines, rowFor, file } = createSelection<Priced>([removed], {
      ...{ amount: 'amount', mayDelete: () => true, revives: true, isNeeded: ({ must }) => Boolean(must) },
      settle: (row) => Object.assign(row, { money: row.price * Number(row.amount) }),
    })
    file(Object.assign(rowFor({ ...line('', 'rice'), price: 4 }), { amount: '2' }))
    rowFor({ ...line('', 'salt'), price: 2, money: 10, must: true })
    expect(lines).toMatchObject([
      { id: 'id-a', uuid: 'a', changeType: 'edit', price: 4, money: 8 },
      { changeType: 'add', amount: 0, money: 0 },
    ])
  })

  it('keep locked lines of the bill, with their amounts', () => {
    const selection = createSelection<Line>([saved('a', 'rice'), line('b', 'oil'), saved('c', 'salt')], {
      amount: 'amount',
      mayDelete: () => true,
      locks: { removal: ({ goodsDTO }) => goodsDTO?.id !== 'salt' && '不能删除' },
    })
    const type = (goods: string, amount: string) =>
      selection.file({ ...selection.rowFor(line('', goods)), amount })
    type('tea', '3')
    expect(['rice', 'oil', 'salt', 'tea'].map((goods) => type(goods, '0'))).toEqual([
      '不能删除',
      '不能删除',
      undefined,
      undefined,
    ])
    expect(selection.lines).toMatchObject([{ amount: 5 }, { amount: 5 }, { changeType: 'del' }])
  })

  it('distinguish the units of goods that are listed once for each unit', () => {
    const selection = createSelection<Line>([saved('a', 'rice', { unitDTO: { id: 'box' } })], {
      amount: 'amount',
      mayDelete: () => true,
      isSame: (one, row) => one.unitDTO?.id === row.unitDTO?.id,
    })
    const amountIn = (id: string) => selection.rowFor(line('', 'rice', { unitDTO: { id } })).amount
    expect(['box', 'piece'].map(amountIn)).toEqual([5, '0'])
  })

  it('file a row into its own line, not into another one of the same goods', () => {
    const { rowFor, type, result } = open([
      saved('s', 'salt'),
      saved('a', 'rice', { changeType: 'del' }),
      saved('b', 'rice'),
      saved('c', 'rice'),
    ])
    type(rowFor(line('', 'rice')), '9')
    type(rowFor(saved('c', 'rice')), '7')
    expect(result().map(([, amount]) => amount)).toEqual([5, 5, 9, 7])
  })

  it('complete the goods of the bill with what only the list knows', () => {
    const goods = { id: 'rice', name: 'rice', spec: null, imageUrls: undefined }
    const { rowFor } = open([{ ...saved('a', 'rice'), goodsDTO: goods as object }])
    const listed = { id: 'rice', name: 'Rice', spec: '5kg', imageUrls: ['rice.jpg'] }
    expect(rowFor({ ...line('', 'rice'), goodsDTO: listed }).goodsDTO).toEqual({ ...listed, name: 'rice' })
  })

  it('take limits from the server, and update goods that come with others', () => {
    type Limited = Line & { limit?: number }
    const given: Limited[] = [{ ...saved('a', 'rice'), limit: 1 }, saved('b', 'bowl')]
    const { lines, rowFor, file } = createSelection<Limited>(given, {
      amount: 'amount',
      mayDelete: () => true,
      freshFields: ['limit'],
      changeOthers: ([, bowl], { amount }) => Object.assign(bowl ?? {}, { amount }),
    })
    const row = rowFor({ ...line('', 'rice'), limit: 9 })
    expect(row).toMatchObject({ id: 'id-a', amount: 5, limit: 9 })
    file({ ...row, amount: '7' })
    expect(lines.map(({ amount }) => amount)).toEqual([7, 7])
  })
})

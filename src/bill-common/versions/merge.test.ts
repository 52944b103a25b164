import { describe, expect, it, test } from 'vitest'
import { usualKey, type BillLine } from '../lines'
import { mergeBills } from './merge'
import type { MergeRules } from './mergeLine'
import { recognise } from './recognise'
import type { Content } from './compare'

type Fields = Record<string, unknown>

const line = (uuid: string, fields: Fields = {}): BillLine => ({ uuid, id: uuid, ...fields })
const bill = (...lines: BillLine[]): Content => ({ header: {}, lines })

/** Merges four versions of a line: as read, as sent, as the user has it, and as the server has it now. */
const figures = { amounts: ['n', 'amount'], terms: ['price', 'sum', 'money'] }

function mergeOne([read, sent, mine, theirs]: Fields[], rules: MergeRules<BillLine> = { figures }) {
  const [r, s, m, t] = [read, sent, mine, theirs].map((fields) => bill(line('a', fields)))
  const merged = mergeBills(m as Content, t as Content, { read: r as Content, sent: s as Content }, rules)
  const { uuid: _key, id: _id, ...fields } = merged.lines[0] as BillLine & Fields
  return fields
}

const edit = { changeType: 'edit' as const }
const rice = { id: 'rice', name: 'Rice' }
const [kilo, bag] = [{ id: 'kilo' }, { id: 'bag' }]

test.each<[string, Fields[], Fields]>([
  ['follows the server where nobody has typed', [{ n: 1 }, { n: 1 }, { n: 1 }, { n: 5 }], { n: 5 }],
  [
    'keeps what has not arrived',
    [{ n: 1 }, { n: 2, ...edit }, { n: 2, ...edit }, { n: 1 }],
    { n: 2, ...edit },
  ],
  [
    'keeps a figure that has not arrived, though it is close to the old one',
    [{ n: 3.3333 }, { n: 3.33, ...edit }, { n: 3.33, ...edit }, { n: 3.3333 }],
    { n: 3.33, ...edit },
  ],
  ['leaves nothing of what has', [{ n: 1 }, { n: '2', ...edit }, { n: '2', ...edit }, { n: 2 }], { n: 2 }],
  [
    'knows that a tick is never stored',
    [{ n: 1 }, { n: 2, ...edit }, { n: 2, checked: true, ...edit }, { n: 2 }],
    { n: 2 },
  ],
  [
    'keeps what was typed back to its first value since',
    [{ n: 1 }, { n: 2, ...edit }, { n: 1, ...edit }, { n: 2 }],
    { n: 1, ...edit },
  ],
  [
    'keeps what was emptied since',
    [{ memo: '' }, { memo: 'x', ...edit }, { memo: '', ...edit }, { memo: 'x' }],
    { memo: '', ...edit },
  ],
  [
    'takes figures that the server has made of stored ones',
    [
      { n: 1, sum: 3 },
      { n: 2, sum: 6.004, ...edit },
      { n: 2, sum: 6.004, ...edit },
      { n: 2, sum: 6 },
    ],
    { n: 2, sum: 6 },
  ],
  [
    'does so where the server writes them as texts',
    [
      { amount: '1.0', price: '2.0', money: '2.0' },
      { amount: '1.0', price: '2.0', money: '2.0' },
      { amount: 4, price: '2.0', money: 8, ...edit },
      { amount: '1.0', price: '5.0', money: '5.0' },
    ],
    { amount: 4, price: '2.0', money: 8, ...edit },
  ],
  [
    'keeps an amount in the unit that it was typed in',
    [
      { n: 5, unitDTO: kilo },
      { n: 5, unitDTO: kilo },
      { n: 7, unitDTO: kilo, ...edit },
      { n: 0.2, unitDTO: bag, memo: 'x' },
    ],
    { n: 7, unitDTO: kilo, memo: 'x', ...edit },
  ],
  [
    'keeps a unit whose request may be lost, though others have typed an amount in the same unit',
    [
      { n: 1, unitDTO: kilo },
      { n: 1, unitDTO: bag, ...edit },
      { n: 1, unitDTO: bag, ...edit },
      { n: 6, unitDTO: bag },
    ],
    { n: 1, unitDTO: bag, ...edit },
  ],
  [
    'takes no amount into a unit that it was not typed in',
    [
      { n: 5, unitDTO: kilo },
      { n: 5, unitDTO: kilo },
      { n: 5, unitDTO: bag, ...edit },
      { n: 300, unitDTO: kilo },
    ],
    { n: 5, unitDTO: bag, ...edit },
  ],
  [
    'knows a supplier of which the server tells more',
    [
      { of: null },
      { of: { id: 's' }, ...edit },
      { of: { id: 's' }, ...edit },
      { of: { id: 's', name: 'Supplier' } },
    ],
    { of: { id: 's', name: 'Supplier' } },
  ],
  [
    'knows a supplier of which the server tells less than the list that it was chosen from',
    [
      { of: { id: 'r', name: 'Other' } },
      { of: { id: 's', name: 'Supplier', phone: '1' }, ...edit },
      { of: { id: 's', name: 'Supplier', phone: '1' }, ...edit },
      { of: { id: 's', name: 'Supplier' } },
    ],
    { of: { id: 's', name: 'Supplier' } },
  ],
  [
    'keeps what was typed inside a record with an id',
    [
      { of: { id: 's', phone: '1' } },
      { of: { id: 's', phone: '2' }, ...edit },
      { of: { id: 's', phone: '2' }, ...edit },
      { of: { id: 's', phone: '1' } },
    ],
    { of: { id: 's', phone: '2' }, ...edit },
  ],
])('%s', (_what, versions, merged) => expect(mergeOne(versions)).toEqual(merged))

it("computes what follows from the figures of both sides by the family's function", () => {
  type Count = BillLine & { books: number; counted: number; less: number }
  const settleLine = (counted: object) => {
    const own = counted as Count
    own.less = own.books - own.counted
  }
  const counted = { books: 10, counted: 4, less: 6, ...edit }
  const read = { books: 10, counted: 9, less: 1 }
  const versions = [read, read, counted, { books: 12, counted: 9, less: 3 }]
  expect(
    mergeOne(versions, { figures: { amounts: ['counted'], terms: ['books', 'less'], follow: settleLine } }),
  ).toEqual({ books: 12, counted: 4, less: 8, ...edit })
})

it('computes the moneys anew if one side has changed the price, and the other the amount', () => {
  const sum = (priced: object) => {
    const own = priced as BillLine & { amount: number; price: number; money: number; additional?: object }
    own.money = own.amount * own.price
    Object.assign(own.additional ?? {}, { assistUnitAmount: own.amount / 2 })
  }
  const [read, mine] = [
    { amount: 1, price: 2, money: 2 },
    { amount: 4, price: 2, money: 8, ...edit },
  ]
  const figures = { amounts: ['amount'], terms: ['price', 'money'], follow: sum }
  const merge = (typed: Fields, theirs: Fields) => mergeOne([read, read, typed, theirs], { figures })
  expect(merge(mine, { amount: 1, price: 5, money: 5 })).toEqual({ amount: 4, price: 5, money: 20, ...edit })
  const none = { amount: 0, money: 0 }
  const versions = [{ ...read, ...none }, { ...read, ...none }, mine, { price: 5, ...none }]
  expect(mergeOne(versions, { figures })).toEqual({ amount: 4, price: 5, money: 20, ...edit })
  // The user may have typed a second amount after the first one.
  const additional = { assistUnitAmount: 3 }
  expect(merge({ ...mine, additional }, { amount: 1, price: 5, money: 5 })).toMatchObject({
    ...{ money: 20, additional: { assistUnitAmount: 3 } },
  })
  // The other way round too.
  const recounted = { amount: 4, price: 2, money: 8 }
  expect(merge({ amount: 1, price: 5, money: 5, ...edit }, recounted)).toEqual({
    ...{ amount: 4, price: 5, money: 20 },
    ...edit,
  })
})

it("names the user's figures as lost if the line's own have become final since the reading", () => {
  const rules = { figures, fixesFigures: (counted: BillLine) => 'weight' in counted }
  const merge = (read: Fields, mine: Fields, theirs: Fields) => {
    const before = bill(line('a', read))
    const versions = { read: before, sent: before }
    const merged = mergeBills(bill(line('a', { ...mine, ...edit })), bill(line('a', theirs)), versions, rules)
    return { ...merged.lines[0], lost: merged.lost }
  }
  const weighed = { amount: 6.8, weight: 7 }
  const typed = { amount: 7, unitDTO: bag, memo: 'wet' }
  expect(merge({ amount: 5 }, typed, weighed)).toMatchObject({
    ...{ ...weighed, memo: 'wet', ...edit },
    lost: [{ amount: 7 }],
  })
  expect(merge(weighed, { ...weighed, price: 2 }, { ...weighed, memo: 'x' })).toMatchObject({
    ...{ ...weighed, price: 2, memo: 'x', ...edit },
    lost: [],
  })
  const again = { amount: 7.1, weight: 7.3 }
  expect(merge(weighed, { ...weighed, price: 2 }, again)).toMatchObject({ ...again, price: 2, lost: [] })
})

it('never takes photos for an edit, since they are stored at once', () => {
  const photos = (...names: string[]) => ({ n: 1, images: names.map((imagUrl) => ({ imagUrl })) })
  const [read, mine, theirs] = [photos(), { ...photos('mine'), ...edit }, photos('mine', 'theirs')]
  expect(mergeOne([read, read, mine, theirs])).toEqual(theirs)
  expect(mergeOne([read, read, { ...mine, n: 2 }, theirs])).toEqual({ ...theirs, n: 2, ...edit })
})

describe('lines that depend on the supplier', () => {
  const [old, one, other] = ['old', 'one', 'other'].map((id) => ({ id, name: id }))
  const from = (of: unknown, ...lines: BillLine[]) => ({ header: { of, memo: '' }, lines })
  const added = (uuid: string): BillLine => ({ uuid, goodsDTO: { id: uuid }, changeType: 'add' })
  const rice = line('rice', { n: 1 })
  const read = from(old, rice)
  const cleared: BillLine = { ...rice, changeType: 'del' }
  const merge = (mine: Content, theirs: Content, before = read) => {
    const merged = mergeBills(mine, theirs, { read: before }, { figures }, { basis: new Set(['of']) })
    const { header, lines, lost, contested, contestedFields } = merged
    const marks = lines.map(({ uuid, changeType = '' }) => `${uuid}:${changeType}`)
    const named = [
      ...contestedFields,
      ...[...lost, ...contested.map(({ line: told }) => told)].map(({ uuid }) => uuid),
    ]
    return { header, marks, named: [...new Set(named)] }
  }

  it('are lost if others have changed it', () => {
    const mine = from(old, line('rice', { n: 2, ...edit }), added('onion'))
    const theirs = from(one, line('tea'))
    expect(merge({ ...mine, header: { of: old, memo: 'x' } }, theirs)).toEqual({
      ...{ header: { of: one, memo: 'x' }, marks: ['tea:'], named: ['of', 'rice', 'onion'] },
    })
  })

  it("replace the others' lines if the user has changed it", () => {
    const theirs = from(old, line('rice', { n: 5 }), line('onion'))
    expect(merge(from(one, cleared, added('tea')), theirs)).toEqual({
      ...{
        header: { of: one, memo: '' },
        marks: ['tea:add', 'rice:del', 'onion:del'],
        named: ['rice', 'onion'],
      },
    })
    expect(merge(from(one, cleared, added('tea')), from(other, line('salt')))).toEqual({
      ...{ header: { of: one, memo: '' }, marks: ['tea:add', 'salt:del'], named: ['of', 'salt'] },
    })
  })

  it.each<[string, Content, Content, string[], string[]]>([
    [
      'if others have kept them, and the user hears of the other supplier',
      from(old, rice, added('onion')),
      from(one, rice),
      ['rice:', 'onion:add'],
      ['of'],
    ],
    [
      "if the user has kept them, and hears of the others' lines",
      from(one, rice),
      from(old, rice, line('salt')),
      ['rice:', 'salt:'],
      ['salt'],
    ],
    [
      'if both have chosen the same supplier',
      from(one, cleared, added('tea')),
      from({ ...one, phone: '1' }, line('salt')),
      ['tea:add', 'salt:'],
      [],
    ],
    ['if the user has only looked', from(old, rice), from(one, line('tea')), ['tea:'], []],
  ])('are merged %s', (_case, mine, theirs, marks, named) =>
    expect(merge(mine, theirs)).toMatchObject({ marks, named }),
  )

  it.each<[string, Content, Content, Fields]>([
    [
      'and only the user has picked some',
      from(old, added('onion')),
      from(one),
      { header: { of: old }, marks: ['onion:add'], named: ['of'] },
    ],
    [
      'and only others have',
      from(one),
      from(old, line('tea')),
      { header: { of: old }, marks: ['tea:'], named: ['of', 'tea'] },
    ],
    [
      'unless both have picked some, and the user has changed it',
      from(one, added('onion')),
      from(old, line('tea')),
      { header: { of: one }, marks: ['onion:add', 'tea:del'], named: ['tea'] },
    ],
    [
      'unless both have picked some, and others have changed it',
      from(old, added('onion')),
      from(one, line('tea')),
      { header: { of: one }, marks: ['tea:'], named: ['of', 'onion'] },
    ],
  ])('keep theirs if the bill had no lines before, %s', (_case, mine, theirs, result) =>
    expect(merge(mine, theirs, from(old))).toMatchObject(result),
  )

  it('keep the address that was chosen with it, too, but no memo', () => {
    const at = (of: unknown, memo: string, ...lines: BillLine[]) => ({
      header: { of, memo, address: { of } },
      lines,
    })
    const merged = merge(at(old, '', added('onion')), at(one, 'x'), at(old, ''))
    expect(merged.header).toEqual(at(old, 'x').header)
  })

  it('are merged if the server has no value for a switch that is off', () => {
    const merged = merge(from(false, added('onion')), from(null, line('tea')), from(false))
    expect(merged).toMatchObject({ marks: ['onion:add', 'tea:'], named: [] })
  })
})

describe('added and removed lines', () => {
  const added = (uuid: string, fields: Fields = {}): BillLine => ({
    uuid,
    goodsDTO: rice,
    changeType: 'add',
    ...fields,
  })
  const marks = (lines: BillLine[]) => lines.map(({ uuid, changeType }) => `${uuid}:${changeType ?? ''}`)

  it('are told apart by what became of them', () => {
    const read = bill(line('kept'), line('theirs gone', { n: 1 }), line('mine gone'), line('missed'))
    const sent = bill(...read.lines, added('sent'), added('taken back'))
    const mine = bill(
      line('kept'),
      line('theirs gone', { n: 2, ...edit }),
      line('mine gone', { changeType: 'del' }),
      added('sent'),
      added('since'),
    )
    const theirs = bill(
      ...['others', 'kept', 'mine gone', 'missed', 'sent', 'taken back'].map((uuid) => line(uuid)),
    )
    const merged = mergeBills(mine, theirs, { read, sent }, {})
    expect(marks(merged.lines)).toEqual([
      ...['kept:', 'mine gone:del', 'sent:', 'since:add', 'others:', 'missed:', 'taken back:'],
    ])
    expect([marks(merged.edited), marks(merged.lost)]).toEqual([
      ['mine gone:del', 'since:add'],
      ['theirs gone:edit'],
    ])
  })

  it('are named if others have deleted them after an edit, inner lines too', () => {
    const [salt, oil] = [line('salt', { amount: 1 }), line('oil', { amount: 1 })]
    const read = bill(salt, line('sauce', { parts: [oil] }), added('stored since', { amount: 1 }))
    const mine = bill(
      line('salt', { amount: 1, changeType: 'del' }),
      line('sauce', { parts: [line('oil', { amount: 2, ...edit })] }),
      added('stored since', { amount: 2 }),
    )
    const theirs = bill(line('salt', { amount: 300 }), line('sauce', { parts: [] }))
    const merged = mergeBills(mine, theirs, { read, sent: read }, { figures, innerLines: 'parts' })
    expect(merged.lines).toEqual(theirs.lines)
    expect(merged.lost.map(({ uuid }) => uuid)).toEqual(['salt', 'oil', 'stored since'])
  })

  it.each([
    [1, ['new:del'], []],
    [300, ['new:'], ['new:del']],
  ])(
    'are deleted again once they are stored, unless others have changed them (%i)',
    (amount, lines, lost) => {
      const read = bill(added('new', { amount: 1 }))
      const merged = mergeBills(bill(), bill(line('new', { amount })), { read }, { figures })
      expect([marks(merged.lines), marks(merged.lost as BillLine[])]).toEqual([lines, lost])
    },
  )

  it("keep the user's changes after the server has completed them", () => {
    const sent = { busUnitAmount: 4, busUnitOutAmount: 1, price: 2, ...edit }
    const theirs = bill(
      line('old', { ...sent, busUnitOutAmount: 4 }),
      line('new', { amount: 3, count: 0, price: 2 }),
    )
    const added = line('new', { id: undefined, amount: 3, price: 2, changeType: 'add' })
    const before = {
      read: bill(line('old', { ...sent, busUnitAmount: 1 })),
      sent: bill(line('old', sent), added),
    }
    const merge = (fields: Fields) =>
      mergeBills(bill(line('old', { ...sent, ...fields }), { ...added, ...fields }), theirs, before, {})
    for (const fields of [{ changeType: 'del' }, { price: 3 }, { unitDTO: bag }]) {
      expect(merge(fields)).toMatchObject({ edited: [fields, fields], lost: [] })
    }
  })

  it("keep the user's changes if they have got another key on the screen", () => {
    const read = bill(line('1', { n: 0 }))
    const mine = bill(line('counted', { id: '1', n: 5, ...edit }))
    const theirs = bill(line('?', { id: '1', n: 0 }))
    recognise(theirs.lines, mine.lines, mine.lines, { keyOf: usualKey })
    expect(mergeBills(mine, theirs, { read, sent: read }, {}).lines).toEqual(mine.lines)
  })

  it('are recognised by id, and new ones by their goods, inner lines too', () => {
    const salt = { id: 'salt' }
    const mine = [
      line('saved', { parts: [{ uuid: 'p', goodsDTO: salt, changeType: 'add' }] }),
      added('one'),
      added('two'),
    ]
    const parts = [{ uuid: '?', id: '9', goodsDTO: salt }]
    const theirs = [
      { uuid: '?', id: '7', goodsDTO: rice },
      { uuid: '?', id: 'saved', parts },
      { uuid: '?', id: '8', goodsDTO: rice },
      { uuid: 'new', id: '5', goodsDTO: rice },
    ]
    recognise(theirs, mine, mine, { keyOf: usualKey, innerLines: 'parts' })
    expect(theirs.map(({ uuid }) => uuid)).toEqual(['one', 'saved', 'two', 'new'])
    expect(parts[0]?.uuid).toBe('p')

    const before = bill(line('saved', { parts: [] }))
    const typed = [{ uuid: 'p', goodsDTO: salt, n: 4, changeType: 'add' }]
    const merged = mergeBills(
      bill(line('saved', { parts: typed })),
      bill(theirs[1] as BillLine),
      { read: before, sent: bill(...mine) },
      { innerLines: 'parts' },
    )
    expect(merged.lines).toMatchObject([{ id: 'saved', parts: [{ id: '9', n: 4, changeType: 'edit' }] }])
  })
})

import { expect, it, test } from 'vitest'
import { BillVersions } from './billVersions'
import { tellLines } from './told'
import { defineFamily } from '../family'
import { payloadOf } from '../payload'
import type { BillLine } from '../lines'
import type { Content } from './compare'
import { recounted } from './figures'

// Cases of a line that two people have changed. Moneys are amount × price.

interface Line extends BillLine {
  amount?: number
  second?: number
  price?: number
  money?: number
  memo?: string
  typed?: 'price' | 'money'
  additional?: { redScan?: number; reason?: string }
  parts?: Line[]
}
type Fields = Partial<Line>
type Bill = Content<{ memo?: string }, Line>

const family = defineFamily<{ memo?: string }, Line>({
  list: 'bills',
  details: 'billDetails',
  title: 'Bill',
  rights: 'carBill',
  read: () => Promise.reject(new Error('No requests.')),
  isEditable: () => true,
  figures: {
    amounts: ['amount', 'second'],
    terms: ['price', 'money'],
    follow: (line: Line) => (line.money = (line.amount ?? 0) * (line.price ?? 0)),
    typedIn: ({ typed }: Line) => typed && { field: typed, isMoney: typed === 'money' },
  },
})

const [kilo, bag] = [
  { id: 'kilo', name: 'kg' },
  { id: 'bag', name: 'bags' },
]
const rice = { id: 'rice', name: 'Rice' }
const first = { id: '1', goodsDTO: rice, unitDTO: kilo, amount: 3, price: 2, money: 6, memo: '' }
const line = (fields: Fields = {}): Line => ({ ...first, uuid: 'a', ...fields })
const bill = (...lines: Line[]): Bill => ({ header: {}, lines })

/** A user who has read `first` and made changes; `theirs` is the server's bill by now. */
function open(mine: Line[], read = bill(line())) {
  const held = bill(...mine)
  const versions = new BillVersions(family, () => held)
  versions.startFrom(read)
  /** Reads the server's bill, as the editor does. */
  function look(theirs: Bill, sent?: Bill) {
    const content = versions.join(theirs, sent && { content: sent })
    versions.startFrom(theirs)
    Object.assign(held, content)
    return versions.tell() ?? said()
  }
  return { held, versions, look }
}

const edit = { changeType: 'edit' as const }
/** The fields that a scanner sets in a line that it has counted from 0. */
const scanned: Fields = { additional: { redScan: 1 } }
recounted.write(scanned, true)

it('is changed if only a part of a line was edited, which has a mark of its own', () => {
  const held = bill(line({ parts: [line()] }))
  const versions = new BillVersions({ ...family, innerLines: 'parts' }, () => held)
  versions.startFrom(held)
  expect(versions.isChanged()).toBe(false)
  Object.assign(held.lines[0]?.parts?.[0] ?? {}, { amount: 5, ...edit })
  expect(versions.isChanged()).toBe(true)
})

const said = (...contested: string[]) => ({ lost: [], contested })

test.each<[string, Fields, Fields, Fields, string[]]>([
  ['only I have counted', { amount: 7, money: 14 }, {}, { amount: 7, money: 14 }, []],
  ['only he has', { memo: 'x' }, { amount: 5, money: 10 }, { amount: 5, money: 10, memo: 'x' }, []],
  ['both, the same', { amount: 5, money: 10 }, { amount: 5, money: 10 }, { amount: 5, money: 10 }, []],
  ['both', { amount: 5, money: 10 }, { amount: 2, money: 4 }, { amount: 5, money: 10 }, ['Rice 2kg']],
  ['his price', { amount: 5, money: 10 }, { price: 4, money: 12 }, { amount: 5, price: 4, money: 20 }, []],
  ['my price', { price: 4, money: 12 }, { amount: 5, money: 10 }, { amount: 5, price: 4, money: 20 }, []],
  ['both prices', { price: 4, money: 12 }, { price: 5, money: 15 }, { price: 4, money: 12 }, ['Rice 价格']],
  [
    'my money, for what there was',
    { price: 2.1, money: 6.3, typed: 'money' },
    { amount: 5, money: 10 },
    { amount: 3, money: 6.3 },
    ['Rice 5kg'],
  ],
  [
    'his unit, my price',
    { price: 4, money: 12 },
    { unitDTO: bag },
    { unitDTO: kilo, price: 4 },
    ['Rice 3bags'],
  ],
  ['his unit, my memo', { memo: 'x' }, { unitDTO: bag }, { unitDTO: bag, memo: 'x' }, []],
  ['a second amount', { second: 9 }, { amount: 5, money: 10 }, { amount: 3, second: 9 }, ['Rice 5kg']],
  [
    'both with a scanner',
    { amount: 6, money: 12, additional: { redScan: 1 } },
    { amount: 5, money: 10, additional: { redScan: 1 } },
    { amount: 6, money: 12 },
    ['Rice 5kg'],
  ],
  [
    'my scanner, with the amount that there was',
    scanned,
    { amount: 5, money: 10 },
    { amount: 3, money: 6 },
    ['Rice 5kg'],
  ],
  ['his scanner, with that amount', { amount: 6, money: 12 }, scanned, { amount: 6, money: 12 }, []],
  [
    'my price, and a scanner that has only counted other goods',
    { price: 4, money: 12, additional: { redScan: 1 } },
    { amount: 5, money: 10 },
    { amount: 5, price: 4, money: 20 },
    [],
  ],
  [
    'his reason, my amount',
    { amount: 6, money: 12, additional: { redScan: 1 } },
    { additional: { reason: 'wet' } },
    { amount: 6, money: 12, additional: { redScan: 1, reason: 'wet' } },
    [],
  ],
  [
    'both amounts, his price',
    { amount: 5, money: 10 },
    { amount: 2, price: 4, money: 8 },
    { amount: 5, price: 4, money: 20 },
    ['Rice 2kg'],
  ],
  [
    'different amounts of the unit that both have chosen',
    { unitDTO: bag },
    { amount: 1, unitDTO: bag },
    { amount: 3, unitDTO: bag },
    ['Rice 1bags'],
  ],
  ['both memos', { memo: 'x' }, { memo: 'y' }, { memo: 'x' }, ['Rice 备注']],
  [
    'amounts and memos',
    { amount: 5, money: 10, memo: 'x' },
    { amount: 2, money: 4, memo: 'y' },
    { amount: 5, memo: 'x' },
    ['Rice 2kg 备注'],
  ],
])('%s', (_what, mine, theirs, result, contested) => {
  const { held, versions, look } = open([line({ ...mine, ...edit })])
  expect(look(bill(line(theirs)))).toEqual(said(...contested))
  expect(held.lines).toMatchObject([result])
  // The user is told once. The next save stores the screen's values.
  expect(look(bill(line(theirs)))).toEqual(said())
  const { detailMdf } = payloadOf(family, held, versions.stored)
  if (contested.length) expect(detailMdf).toMatchObject([result])
})

test.each<[string, Fields, string[]]>([
  ['removes goods that nobody else has touched', {}, []],
  ['those whose memo has changed, too', { memo: 'x' }, []],
  ['but none that were recounted', { amount: 5 }, ['Rice 删除']],
  ['also in their second unit', { second: 5 }, ['Rice 删除']],
])('%s', (_what, theirs, lost) => {
  const { held, look } = open([line({ changeType: 'del' })])
  expect(look(bill(line(theirs)))).toEqual({ ...said(), lost })
  expect(held.lines[0]?.changeType).toBe(lost.length ? undefined : 'del')
})

it("doesn't delete a line that others have added in place of the removed one", () => {
  const { held, look } = open([line({ changeType: 'del' })])
  expect(look(bill(line({ id: '2', uuid: 'b', amount: 6 })))).toEqual(said())
  expect(held.lines).toMatchObject([{ id: '2', amount: 6 }])
  expect(held.lines[0]?.changeType).toBeUndefined()
})

it.each([
  ['arrived, and nobody else has added any', [{ id: '2', amount: 9 }], ['2:9'], []],
  ['did not arrive, and somebody else has added some', [{ id: '2', amount: 2 }], [':9', '2:2'], ['Rice 2kg']],
  [
    'arrived beside that',
    [
      { id: '2', amount: 2 },
      { id: '3', amount: 9 },
    ],
    ['2:2', '3:9'],
    [],
  ],
])('knows new goods again when their save %s', (_how, theirs, lines, contested) => {
  const added = line({ id: undefined, uuid: 'new', amount: 9, changeType: 'add' })
  const { held, look } = open([added], bill())
  const now = bill(...theirs.map((fields) => line({ ...fields, uuid: `his ${fields.id}` })))
  expect(look(now, bill({ ...added }))).toEqual(said(...contested))
  expect(held.lines.map(({ id = '', amount }) => `${id}:${amount}`)).toEqual(lines)
})

it.each<[string, Fields, string[]]>([
  ['has corrected the amount', { amount: 5, money: 10 }, ['Rice 5kg']],
  ['has put the amount back, and changed the price', { price: 4, money: 12 }, ['Rice 3kg']],
  ['has only written a memo', { memo: 'x' }, []],
])(
  'leaves it to the user where a save may have arrived, and somebody else %s',
  (_what, theirs, contested) => {
    const mine = line({ amount: 7, money: 14, ...edit })
    const { held, look } = open([mine])
    expect(look(bill(line(theirs)), bill({ ...mine }))).toEqual(said(...contested))
    expect(held.lines).toMatchObject([{ amount: 7, memo: theirs.memo ?? '' }])
  },
)

it("still knows the scanner's count after others have changed something else", () => {
  const { look } = open([line({ ...scanned, ...edit })])
  expect(look(bill(line({ memo: 'his' })))).toEqual(said())
  expect(look(bill(line({ memo: 'his', amount: 300, money: 600 })))).toEqual(said('Rice 300kg'))
})

it("takes no save that got lost for a colleague's, if the scanner has counted what there was", () => {
  const read = () => bill(line(), line({ id: '2', uuid: 'b' }))
  const mine = () => [line({ ...scanned, ...edit }), line({ id: '2', uuid: 'b', amount: 5, ...edit })]
  const { look } = open(mine(), read())
  expect(look(read(), bill(...mine()))).toEqual(said())
})

it("takes no figure that the server has filled in beside the scanner's count for a colleague's", () => {
  const mine = () => [line({ ...scanned, amount: 5, money: 10, ...edit })]
  const { look } = open(mine())
  expect(look(bill(line({ amount: 5, money: 10, second: 0 })), bill(...mine()))).toEqual(said())
})

it("takes no figure that the server has rounded back for a colleague's", () => {
  const other = { id: '2', uuid: 'b' }
  const mine = () => [line({ amount: 3.004, ...edit }), line({ ...other, amount: 5, ...edit })]
  const { look } = open(mine(), bill(line(), line(other)))
  expect(look(bill(line(), line({ ...other, amount: 5 })), bill(...mine()))).toEqual(said())
})

it("takes a scanner's count for the user's only until it is stored", () => {
  const { look } = open([line({ ...scanned, memo: 'mine', ...edit })], bill(line(scanned)))
  const stored = { additional: { redScan: 1 } }
  expect(look(bill(line(stored)))).toEqual(said())
  expect(look(bill(line({ ...stored, amount: 300, money: 600 })))).toEqual(said())
})

it('leaves fields that both have changed out of a background save, and names them at the next one', () => {
  const mine = [line({ amount: 7, money: 14, ...edit }), line({ id: '2', uuid: 'b', amount: 1, ...edit })]
  const { versions, look } = open(mine, bill(line(), line({ id: '2', uuid: 'b' })))
  const theirs = () => bill(line({ amount: 5, money: 10 }), line({ id: '2', uuid: 'b' }))
  const { content, isStored } = versions.forBackground(theirs())
  expect(payloadOf(family, content, versions.stored).detailMdf).toMatchObject([{ id: '2' }])
  isStored()
  expect(versions.isChanged()).toBe(true)
  expect(look(theirs())).toEqual(said('Rice 5kg'))
})

it('names a line once if both its inner lines and its amount have changed', () => {
  const changed = line({ amount: 5 })
  const lines = [
    { line: changed, fields: [] },
    { line: changed, fields: ['amount'] },
  ]
  expect(tellLines(lines, family.figures)).toEqual(['Rice 5kg'])
})

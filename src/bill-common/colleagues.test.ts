import { expect, it, vi } from 'vitest'
import { deepCopy } from '@/core/pure/records'
import { defineFamily } from './family'
import { isLive, markEdited, removeLine, type BillLine } from './lines'
import type { BillPayload } from './payload'
import { tellMoved } from './tellMoved'
import { useBillEditor } from './useBillEditor'
import { figuresOf } from './versions/figures'

// Three people work on one bill at random, over a bad network. Nobody may overwrite values without having seen
// them or been told, no work may vanish without a message, and no goods may get into an order to another supplier.
// A failing play prints its steps, and its number repeats it.

vi.mock('./tellMoved', () => ({ tellMoved: vi.fn() }))

const PLAYS = 100
const STEPS = 25

interface Header {
  supplier?: string
}
interface Line extends BillLine {
  /** The supplier who offers the goods. */
  from?: string
  amount: number
  price: number
  money: number
  memo: string
}
type Payload = BillPayload<Header, Line>

const units = [
  { id: 'kilo', name: 'kg' },
  { id: 'bag', name: 'bags' },
]
const follow = (line: Line) => (line.money = line.amount * line.price)

/** The groups of fields that are merged as a whole. */
const groups: Record<string, (line: Line) => string> = {
  amount: ({ amount, unitDTO }) => `${amount}${unitDTO?.name}`,
  price: ({ price }) => `${price}`,
  memo: ({ memo }) => memo,
}
const saysOf = (line: Line, of = line.id) =>
  Object.entries(groups).map(([group, read]) => `${of} ${group} ${read(line)}`)

/** Returns random numbers between 0 and 1, always the same ones for a play. */
function dice(play: number): () => number {
  let state = play * 7919 + 1
  return () => (state = (state * 48271) % 2147483647) / 2147483647
}

async function run(play: number): Promise<void> {
  const next = dice(play)
  const pick = <Entry>(list: readonly Entry[]) => list[Math.floor(next() * list.length)] as Entry
  const steps: string[] = []
  const faults: string[] = []
  let count = 0
  const lineOf = (name: string): Line => ({
    ...{ uuid: '', id: `${++count}`, goodsDTO: { id: name, name }, unitDTO: units[0] },
    ...{ amount: 1, price: 2, money: 2, memo: '' },
  })
  let stored = ['Rice', 'Salt', 'Milk'].map(lineOf)
  let supplier: string | undefined
  /** All values that the server has ever had. */
  const history = new Set(stored.flatMap((line) => saysOf(line)))
  const family = defineFamily<Header, Line>({
    ...{ list: 'bills', details: 'bill', title: 'Bill', rights: 'carBill', isEditable: () => true },
    read: async () => ({ supplier, details: deepCopy(stored) }),
    figures: figuresOf<Line>()({ amounts: ['amount'], terms: ['price', 'money'], follow }),
  })

  const people = ['Ann', 'Bob', 'Cem'].map((name) => ({
    name,
    bill: useBillEditor(family, 'A'),
    knows: new Set<string>(),
    /** Typed values that aren't saved yet, by line and group. */
    typed: new Map<string, { line: Line; group: string; value: string }>(),
  }))
  type Person = (typeof people)[number]
  const see = ({ bill, knows }: Person) =>
    bill.lines.flatMap((line) => saysOf(line)).forEach((says) => knows.add(says))

  function store({ name, knows }: Person, sentBill: Payload): void {
    const { detailAdd, detailMdf, detailDel } = sentBill
    for (const sent of [...(detailMdf ?? []), ...(detailDel ?? [])]) {
      const held = stored.find(({ id }) => id === sent.id)
      if (!held) faults.push(`${name} sends a line that is gone`)
      else if (isLive(sent)) {
        const unseen = saysOf(held).filter((says) => !saysOf(sent).includes(says) && !knows.has(says))
        if (unseen.length) faults.push(`${name} overwrites unseen: ${unseen.join()}`)
      } else if (!knows.has(saysOf(held)[0] ?? ''))
        faults.push(`${name} deletes unseen: ${saysOf(held).join()}`)
    }
    const gone = new Set(detailDel?.map(({ id }) => id))
    const edited = new Map(detailMdf?.map((line) => [line.id, line]))
    const kept = stored.filter(({ id }) => !gone.has(id)).map((line) => edited.get(line.id) ?? line)
    const added = (detailAdd ?? []).map((line) => ({ ...line, id: `${++count}` }))
    for (const line of [...edited.values(), ...added]) saysOf(line).forEach((says) => knows.add(says))
    stored = deepCopy([...kept, ...added]).map(({ changeType: _mark, ...line }) => line)
    for (const says of stored.flatMap((line) => saysOf(line))) history.add(says)
    supplier = sentBill.supplier
    const strange = stored.filter(({ from }) => from !== supplier)
    if (strange.length) faults.push(`${name} orders from ${supplier}: ${strange.map(({ id }) => id).join()}`)
  }

  async function save(person: Person): Promise<void> {
    const { name, bill, knows, typed } = person
    const fault = pick([undefined, undefined, 'is not sent', 'gets no answer'])
    vi.mocked(tellMoved).mockClear()
    const request = async (content: Payload) => {
      if (fault !== 'is not sent') store(person, content)
      if (fault) throw { code: 5000, message: 'lost' }
    }
    const failure: unknown = await bill.send(request, {}).then(
      () => bill.read(),
      (reason: unknown) => reason,
    )
    const told = vi
      .mocked(tellMoved)
      .mock.calls.map(([moved]) => Object.values(moved ?? {}).join())
      .join()
    steps.push(`${name} saves, which ${told ? `says ${told}` : (fault ?? 'works')}`)
    see(person)
    for (const line of stored.filter(({ goodsDTO }) => told.includes(goodsDTO?.name ?? ''))) {
      const named = saysOf(line).filter((says) => !says.includes(' memo ') || told.includes('备注'))
      for (const says of named) knows.add(says)
    }
    for (const [key, { line, group, value }] of typed) {
      const held = bill.lines.find(({ uuid }) => uuid === line.uuid)
      line.id ??= held?.id
      const isThere = held && groups[group]?.(held) === value
      const wasStored = history.has(`${line.id} ${group} ${value}`)
      if (!isThere && !wasStored && !told.includes(line.goodsDTO?.name ?? ''))
        faults.push(`${name} loses unsaid: ${line.goodsDTO?.name} ${group} ${value}`)
      if (!failure || !isThere) typed.delete(key)
    }
  }

  function change({ name, bill, typed }: Person): void {
    const line = pick(bill.lines.filter(isLive))
    const group = pick(['amount', 'amount', 'price', 'memo', 'unit', 'removal', 'new line', 'supplier'])
    if (group === 'supplier') {
      bill.clearLines()
      bill.header.supplier = `s${++count}`
      typed.clear()
    } else if (group === 'new line' || !line) {
      const { id: _none, ...added } = lineOf(pick(['Rice', 'Tea']))
      bill.lines.push({
        ...added,
        uuid: `new${count}`,
        amount: 100 + count,
        from: bill.header.supplier,
        changeType: 'add',
      })
    } else if (group === 'removal') {
      for (const one of Object.keys(groups)) typed.delete(`${line.uuid} ${one}`)
      removeLine(bill.lines, line)
    } else {
      if (group === 'unit') line.unitDTO = pick(units)
      else if (group === 'memo') line.memo = `m${++count}`
      else line[group as 'amount' | 'price'] = ++count
      follow(line)
      markEdited(line)
      const of = group === 'unit' ? 'amount' : group
      typed.set(`${line.uuid} ${of}`, { line: deepCopy(line), group: of, value: groups[of]?.(line) ?? '' })
    }
    steps.push(`${name} changes ${group} of ${line?.goodsDTO?.name}: ${line && saysOf(line).join()}`)
  }

  for (const person of people) {
    person.bill.linesDependOn('supplier')
    await person.bill.read()
    see(person)
  }
  for (let step = 0; step < STEPS && !faults.length; step += 1) {
    const person = pick(people)
    if (next() < 0.6) change(person)
    else await save(person)
  }
  expect(faults, `Play ${play}:\n${steps.join('\n')}\n`).toEqual([])
}

it('keeps the work of several people, whatever they do', async () => {
  for (let play = 1; play <= PLAYS; play += 1) await run(play)
}, 60_000)

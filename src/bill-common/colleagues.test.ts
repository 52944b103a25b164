import { expect, it, vi } from 'vitest'
import { deepCopy } from '@/core/pure/records'
import { defineFamily } from './family'
import { isLive, markEdited, removeLine, type BillLine } from './lines'
import type { BillPayload } from './payload'
import { tellMoved } from './tellMoved'
import { useBillEditor } from './useBillEditor'
import { figuresOf } from './versions/figures'

// Three people work on one bill at random, over a bad network. Nobody may overwrite values without having seen
// them or been told, no work may vanish without a message, and no goods may get unseen into an order to another
// supplier. Nobody who has only looked is told anything. A failing play prints its steps, and its number repeats it.

vi.mock('./tellMoved', () => ({ tellMoved: vi.fn() }))
vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showAlert: async () => {} }))

const PLAYS = 200
const STEPS = 25

const lost = { code: 5000, message: 'lost' }

interface Header {
  /** Supplier and shop decide which goods fit: a change of them clears the lines, or takes them over. */
  supplier: string
  shop: string
  memo: string
}
interface Line extends BillLine {
  /** The supplier and the shop for which the goods were picked. */
  from: string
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
const choices = { supplier: ['S1', 'S2', 'S3'], shop: ['A', 'B'] }
const follow = (line: Line) => (line.money = line.amount * line.price)

/** The groups of fields that are merged as a whole. */
const groups: Record<string, (line: Line) => string> = {
  amount: ({ amount, unitDTO }) => `${amount}${unitDTO?.name}`,
  price: ({ price }) => `${price}`,
  memo: ({ memo }) => memo,
}
const basisOf = ({ supplier, shop }: Header) => `${supplier} for ${shop}`
const headerSays = ({ supplier, shop, memo }: Header) => [
  `supplier ${supplier}`,
  `shop ${shop}`,
  `memo ${memo}`,
]
const saysOf = (line: Line) =>
  Object.entries(groups).map(([group, read]) => `${line.id} ${group} ${read(line)}`)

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
  let isReadingLost = false
  let header: Header = { supplier: 'S1', shop: 'A', memo: '' }
  const lineOf = (name: string): Line => ({
    ...{ uuid: '', id: `${++count}`, goodsDTO: { id: name, name }, unitDTO: units[0], from: basisOf(header) },
    ...{ amount: 1, price: 2, money: 2, memo: '' },
  })
  let stored = pick([['Rice', 'Salt', 'Milk'], []]).map(lineOf)
  /** All values that the server has ever had. */
  const history = new Set([...headerSays(header), ...stored.flatMap(saysOf)])
  /** The server's ids for the lines of a bill whose maker got no answer, by their keys. */
  const madeIds = new Map<string, string | undefined>()
  const [id, businessDate] = [`bill${play}`, 1_766_000_000_123]
  const family = defineFamily<Header, Line>({
    ...{ list: 'bills', details: 'bill', title: 'Bill', rights: 'carBill', isEditable: () => true },
    read: async () => (isReadingLost ? Promise.reject(lost) : { ...header, details: deepCopy(stored) }),
    findListed: async () => [{ id, businessDate }],
    figures: figuresOf<Line>()({ amounts: ['amount'], terms: ['price', 'money'], follow }),
  })

  const people = ['Ann', 'Bob', 'Cem'].map((name) => ({
    name,
    bill: useBillEditor(family, id),
    knows: new Set<string>(),
    /** Typed values that aren't saved yet, by line and group. */
    typed: new Map<string, { line: Line; group: string; value: string }>(),
    /** The same for the header's fields. */
    chosen: new Map<keyof Header, string>(),
    hasWork: false,
  }))
  type Person = (typeof people)[number]
  const see = ({ bill, knows }: Person) =>
    [...headerSays(bill.header), ...bill.lines.flatMap(saysOf)].forEach((says) => knows.add(says))

  function store({ name, bill, knows }: Person, sentBill: Payload): void {
    const { detailAdd, detailMdf, detailDel, supplier, shop, memo } = sentBill
    // Others may have replaced a line whose id its maker doesn't know by one with the same goods. He can't tell them apart,
    // but must hear of another amount.
    const isReplaced = ({ id, uuid }: Line) => madeIds.has(uuid) && madeIds.get(uuid) !== id
    const replaced = new Set(bill.lines.filter(isReplaced).map(({ id }) => id))
    for (const line of stored.filter(({ id }) => replaced.has(id))) {
      const [_amount, ...others] = saysOf(line)
      for (const says of others) knows.add(says)
    }
    const unseenFields = headerSays(header).filter(
      (says) => !headerSays(sentBill).includes(says) && !knows.has(says),
    )
    if (unseenFields.length) faults.push(`${name} overwrites unseen: ${unseenFields.join()}`)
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
    header = { supplier, shop, memo }
    for (const says of [...headerSays(header), ...stored.flatMap(saysOf)]) history.add(says)
    const from = basisOf(header)
    const knowsBasis = knows.has(`supplier ${supplier}`) && knows.has(`shop ${shop}`)
    const hasSeen = ({ id }: Line) => [...knows].some((says) => says.startsWith(`${id} `))
    const strange = stored.filter((line) => line.from !== from && !(knowsBasis && hasSeen(line)))
    if (strange.length) faults.push(`${name} orders from ${from}: ${strange.map(({ id }) => id).join()}`)
    // The others were seen by the person who saves, and so taken over.
    for (const line of stored) line.from = from
  }

  const pickFault = () => pick([undefined, undefined, 'is not sent', 'gets no answer'] as const)
  function transmit(person: Person, content: Payload, fault: ReturnType<typeof pickFault>): void {
    if (fault !== 'is not sent') store(person, content)
    if (fault) throw lost
  }

  async function save(person: Person): Promise<void> {
    const { name, bill, knows, typed, chosen } = person
    const fault = pickFault()
    vi.mocked(tellMoved).mockClear()
    const request = async (content: Payload) => {
      isReadingLost = false
      transmit(person, content, fault)
    }
    isReadingLost = next() < 0.2
    const failure: unknown = await bill.send(request, {}).then(
      () => bill.read(),
      (reason: unknown) => reason,
    )
    const told = vi
      .mocked(tellMoved)
      .mock.calls.map(([moved]) => Object.values(moved ?? {}).join())
      .join()
    const outcome = isReadingLost ? "can't read the bill" : (fault ?? 'works')
    isReadingLost = false
    steps.push(`${name} saves, which ${told ? `says ${told}` : outcome}`)
    see(person)
    for (const line of stored.filter(({ goodsDTO }) => told.includes(goodsDTO?.name ?? ''))) {
      const named = saysOf(line).filter((says) => !says.includes(' memo ') || told.includes('备注'))
      for (const says of named) knows.add(says)
    }
    const isHeaderTold = told.includes('单据信息')
    if (isHeaderTold) for (const says of headerSays(header)) knows.add(says)

    if (told && !person.hasWork) faults.push(`${name} has only looked, and is told ${told}`)
    if (!failure) person.hasWork = false
    for (const [field, value] of chosen) {
      const isThere = bill.header[field] === value
      if (!isThere && !history.has(`${field} ${value}`) && !isHeaderTold)
        faults.push(`${name} loses unsaid: ${field} ${value}`)
      if (!failure || !isThere) chosen.delete(field)
    }
    for (const [key, { line, group, value }] of typed) {
      const held = bill.lines.find(({ uuid }) => uuid === line.uuid)
      line.id ??= madeIds.get(line.uuid) ?? held?.id
      const isThere = held && groups[group]?.(held) === value
      const wasStored = history.has(`${line.id} ${group} ${value}`)
      if (!isThere && !wasStored && !told.includes(line.goodsDTO?.name ?? ''))
        faults.push(`${name} loses unsaid: ${line.goodsDTO?.name} ${group} ${value}`)
      if (!failure || !isThere) typed.delete(key)
    }
  }

  async function saveBehind(person: Person): Promise<void> {
    const fault = pickFault()
    isReadingLost = next() < 0.2
    const outcome = isReadingLost ? "can't read the bill" : (fault ?? 'works')
    steps.push(`${person.name} saves in the background, which ${outcome}`)
    person.bill.storeBehind(async (content) => transmit(person, content, fault))
    isReadingLost = false
    if (next() < 0.3) return save(person)
    await new Promise((done) => setTimeout(done))
    see(person)
  }

  function changeHeader({ name, bill, knows, typed, chosen }: Person): void {
    const field = pick(['supplier', 'shop', 'memo'] as const)
    const value = field === 'memo' ? `m${++count}` : pick(choices[field])
    if (value === bill.header[field]) return
    bill.header[field] = value
    chosen.set(field, value)
    knows.add(`${field} ${value}`)
    const keepsLines = field === 'memo' || next() < 0.3
    steps.push(`${name} chooses ${field} ${value}, and ${keepsLines ? 'keeps' : 'clears'} the lines`)
    if (!keepsLines) {
      bill.clearLines()
      typed.clear()
      return
    }
    for (const line of bill.lines.filter(isLive)) {
      if (field !== 'memo') markEdited(Object.assign(line, { from: basisOf(bill.header) }))
    }
  }

  function change(person: Person): void {
    const { name, bill, typed } = person
    person.hasWork = true
    const line = pick(bill.lines.filter(isLive))
    const group = pick(['amount', 'amount', 'price', 'memo', 'unit', 'removal', 'new line', 'header'])
    if (group === 'header') return changeHeader(person)
    if (group === 'new line' || !line) {
      const { id: _none, ...added } = lineOf(pick(['Rice', 'Tea']))
      bill.lines.push({
        ...added,
        uuid: `new${count}`,
        amount: 100 + count,
        from: basisOf(bill.header),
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

  /** The person has made the bill, but got no answer, so its lines have no ids on the screen. */
  async function makeUnanswered({ name, bill, knows }: Person): Promise<void> {
    const lines = deepCopy(stored).map(({ id: _none, ...line }) => ({ ...line, changeType: 'add' as const }))
    bill.start({ ...header, businessDate } as Header, lines)
    await bill.make(() => Promise.reject(lost)).catch(() => {})
    bill.lines.forEach(({ uuid }, place) => madeIds.set(uuid, stored[place]?.id))
    for (const says of stored.flatMap(saysOf)) knows.add(says)
    steps.push(`${name} has made the bill, but got no answer`)
  }

  for (const person of people) {
    person.bill.linesDependOn('supplier')
    person.bill.linesDependOn('shop')
    if (person === people[0] && next() < 0.3) await makeUnanswered(person)
    else await person.bill.read()
    see(person)
  }
  for (let step = 0; step < STEPS && !faults.length; step += 1) {
    const person = pick(people)
    if (next() < 0.6) change(person)
    else if (next() < 0.3) await saveBehind(person)
    else await save(person)
  }
  expect(faults, `Play ${play}:\n${steps.join('\n')}\n`).toEqual([])
}

it('keeps the work of several people, whatever they do', async () => {
  for (let play = 1; play <= PLAYS; play += 1) await run(play)
}, 60_000)

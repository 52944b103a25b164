import { beforeEach, describe, expect, it, vi } from 'vitest'
import { deepCopy } from '@/core/pure/records'
import { beginSending } from '@/core/state/sending'
import { markShown, Stopped, showAlert } from '@/ui/messages'
import { openPopups } from '@/ui/popups/popups'
import { copy, reload, runSteps } from './actions'
import { defineFamily, type ReadFlags, type SentBill } from './family'
import { countIntoBill } from './j4/lines/countIntoBill'
import { removeLine, type BillLine } from './lines'
import type { BillPayload } from './payload'
import { useBillEditor, type AnyBill } from './useBillEditor'

vi.mock('@/ui/messages', async (original) => ({
  ...(await original<object>()),
  showAlert: vi.fn(() => Promise.resolve()),
  showConfirm: vi.fn(() => Promise.resolve()),
}))

interface Header {
  /** Audited. */
  closed?: boolean
  memo?: string
  pictures?: string[]
}
interface Line extends BillLine {
  amount?: number
  limit?: number
}

const line = (id: string, more: Partial<Line> = {}): Line => ({ uuid: '', id, ...more })

/**
 * The server's bill. It adds all lines that it is sent as new, even twice, and refuses changes to lines that it
 * doesn't have.
 */
let stored: Record<string, SentBill<Header, Line>>
const read = vi.fn(async (id: string, _flags?: ReadFlags) =>
  structuredClone(stored[id] as SentBill<Header, Line>),
)
const untilAborted = (_id: string, { signal }: ReadFlags = {}) =>
  new Promise<never>((_done, fail) => signal?.addEventListener('abort', () => fail(new Stopped())))

const family = defineFamily<Header, Line>({
  list: 'bills',
  details: 'billDetails',
  title: 'Bill',
  rights: 'carBill',
  read,
  isEditable: ({ closed }) => !closed,
  figures: { amounts: ['amount'] },
})

const save =
  (id: string) =>
  async ({ detailAdd, detailMdf, detailDel, memo }: BillPayload<Header, Line>) => {
    const lines = stored[id]?.details ?? []
    for (const sent of [...(detailMdf ?? []), ...(detailDel ?? [])]) {
      expect(lines.map((known) => known.id)).toContain(sent.id)
    }
    const isRemoved = (known: Line) => detailDel?.some((sent) => sent.id === known.id)
    const change = (known: Line) => detailMdf?.find((sent) => sent.id === known.id) ?? known
    const kept = lines.filter((known) => !isRemoved(known))
    const added = (detailAdd ?? []).map((sent, index) => ({
      ...sent,
      id: `new${index}`,
      changeType: undefined,
    }))
    stored[id] = { ...stored[id], memo, details: [...kept.map(change), ...added] }
  }

const lost = { code: 5000, message: '请求失败！' }

beforeEach(() => {
  const details = [line('1', { goodsDTO: { id: 'rice' } }), line('2', { goodsDTO: { id: 'salt' } })]
  stored = { A: { memo: '', pictures: [], details }, B: { memo: 'b', details: [] } }
  read.mockClear()
})

async function openWithNewLine() {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  bill.lines.push({ uuid: 'x', changeType: 'add' })
  return bill
}

it('reads the bill after a save before it sends anything else', async () => {
  const bill = await openWithNewLine()
  await bill.send(save('A'))
  read.mockRejectedValueOnce(lost)
  await expect(bill.read()).rejects.toBe(lost)
  expect([bill.isEditable(), bill.isChanged()]).toEqual([false, false])

  await bill.send(save('A'))
  expect(stored.A?.details).toHaveLength(3)
})

it('keeps its fields while it is read after a save, or all lines would jump twice', async () => {
  const bill = await openWithNewLine()
  const shown: boolean[] = []
  function look() {
    shown.push(bill.isEditable())
    read.mockRejectedValueOnce(lost)
  }
  await expect(runSteps(bill, [() => bill.send(save('A')), look, reload])).rejects.toBe(lost)
  expect([...shown, bill.isEditable()]).toEqual([true, false])
})

it("keeps the user's later changes after a save half-way, even if the bill can't be read at first", async () => {
  const bill = await openWithNewLine()
  await bill.send(save('A'))
  read.mockRejectedValueOnce(lost)
  await expect(bill.goOn()).rejects.toBe(lost)
  const [, , added] = bill.lines
  if (added) added.amount = 5

  await bill.send(save('A'))
  expect(stored.A?.details).toMatchObject([{ id: '1' }, { id: '2' }, { id: 'new0', amount: 5 }])
})

it.each(['arrived', 'did not arrive'])(
  'stores each line once, as it was typed last, when the answer to a save is lost that %s',
  async (how) => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    const goods = (id: string): Line => ({ uuid: id, goodsDTO: { id }, amount: 1, changeType: 'add' })
    const remove = (index: number) => removeLine(bill.lines, bill.lines[index] as Line)
    bill.lines.push(goods('rice'), goods('salt'))
    remove(0)
    const request = async (content: BillPayload<Header, Line>) => {
      if (how === 'arrived') await save('A')(deepCopy(content))
      throw lost
    }
    await expect(bill.send(request)).rejects.toBe(lost)

    // The user works on meanwhile, and so do others.
    bill.header.memo = 'typed'
    Object.assign(stored.A ?? {}, { pictures: ['theirs'] })
    stored.A?.details?.unshift(line('theirs'))
    remove(2)
    Object.assign(bill.lines[2] as Line, { amount: 7 })
    bill.lines.push(goods('tea'))
    await bill.send(save('A'))
    expect(bill.header).toEqual({ memo: 'typed', pictures: ['theirs'] })
    const amounts = stored.A?.details?.map(({ id, goodsDTO, amount }) => [goodsDTO?.id ?? id, amount])
    expect(amounts).toEqual([
      ['theirs', undefined],
      ['salt', undefined],
      ['salt', 7],
      ['tea', 1],
    ])
  },
)

it.each([
  ['keeps all changes and says what the copy lacks, if more was typed since', { memo: 'later' }, 1, 3],
  ['shows the original again, if nothing was typed since', {}, 0, 2],
])('after a lost answer to a copy that leaves the original open, %s', async (_what, typed, told, count) => {
  Object.assign(stored.A ?? {}, { businessDate: 1_766_000_000_123 })
  const bill = useBillEditor({ ...family, findListed: async () => [{ id: 'copy' }] }, 'A')
  await bill.read()
  bill.lines.push({ uuid: 'x', amount: 1, changeType: 'add' })
  const request = vi.fn(() => Promise.reject(lost))
  const step = copy(request, { stays: true })
  await expect(step(bill as object as AnyBill, {})).rejects.toBe(lost)

  Object.assign(bill.header, typed)
  vi.mocked(showAlert).mockClear()
  await step(bill as object as AnyBill, {})
  expect(request).toHaveBeenCalledOnce()
  expect(showAlert).toHaveBeenCalledTimes(told)
  expect(bill.header).toMatchObject({ memo: '', ...typed })
  expect(bill.lines).toHaveLength(count)
})

it('writes the choice of an open popup into the bill, though it was read again meanwhile', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  const { header, lines } = bill
  Object.assign(stored.A ?? {}, { pictures: ['theirs'] })
  await bill.refresh()
  header.memo = 'chosen'
  Object.assign(lines[1] ?? {}, { amount: 2, changeType: 'edit' })
  await bill.send(save('A'))
  expect(bill.header).toEqual({ memo: 'chosen', pictures: ['theirs'] })
  expect(stored.A).toMatchObject({ memo: 'chosen', details: [{ id: '1' }, { id: '2', amount: 2 }] })
})

it('ends no save that begins just before the bill is read again, as after a new sign-in', async () => {
  const bill = await openWithNewLine()
  const saving = bill.send(save('A'))
  await bill.refresh().catch(() => {})
  await saving
  expect(stored.A?.details).toHaveLength(3)
})

it('stores nothing that the user is told to check, if the bill is read again while a save begins', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  Object.assign(bill.lines[0] ?? {}, { amount: 7, changeType: 'edit' })
  Object.assign(stored.A?.details?.[0] ?? {}, { amount: 300 })
  let answerLate = () => {}
  const late = new Promise<void>((resolve) => (answerLate = resolve))
  read.mockImplementationOnce((id) => late.then(() => structuredClone(stored[id] ?? {})))
  const saving = bill.send(save('A'))
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2))
  await bill.refresh().catch(() => {})
  answerLate()
  await expect(saving).rejects.toBeInstanceOf(Stopped)
  expect(stored.A?.details?.[0]?.amount).toBe(300)
})

it("keeps the user's changes when a save is refused", async () => {
  const bill = await openWithNewLine()
  await expect(bill.send(() => Promise.reject({ errorCode: '405' }))).rejects.toBeDefined()
  expect(bill.payload().detailAdd).toHaveLength(1)
})

it("keeps the user's changes when the bill is read again after a refusal", async () => {
  const bill = await openWithNewLine()
  Object.assign(stored.A ?? {}, { pictures: ['theirs'] })
  await bill.refresh()
  expect(bill.header.pictures).toEqual(['theirs'])
  await bill.send(save('A'))
  expect(stored.A?.details).toHaveLength(3)
})

it('adds no line twice that a refused request has stored', async () => {
  const bill = await openWithNewLine()
  const refused = async (content: BillPayload<Header, Line>) => {
    await save('A')(deepCopy(content))
    throw { errorCode: '1' }
  }
  await expect(bill.send(refused)).rejects.toBeDefined()
  await bill.refresh()
  await bill.send(save('A'))
  expect(stored.A?.details).toHaveLength(3)
})

it('shows another bill only once it has arrived, and drops outdated answers', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  read.mockRejectedValueOnce(lost)
  await expect(bill.read('B')).rejects.toBe(lost)
  expect([bill.id, bill.lines.length]).toEqual(['A', 2])

  let answerLate = (_bill: SentBill<Header, Line>) => {}
  read.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  const late = bill.read('A')
  await bill.read('B')
  answerLate({ details: [line('late')] })
  await expect(late).rejects.toBeInstanceOf(Stopped)
  expect([bill.id, bill.header, bill.lines]).toEqual(['B', { memo: 'b' }, []])
})

it('has lines until the last one is removed', async () => {
  const bill = await openWithNewLine()
  removeLine(bill.lines, bill.lines[0] as Line)
  expect(bill.hasLines()).toBe(true)
  bill.clearLines()
  expect([bill.hasLines(), bill.payload().detailDel?.length]).toEqual([false, 2])
})

it('has changes after an edit, and none once it is undone', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  bill.header.memo = 'x'
  expect(bill.isChanged()).toBe(true)
  bill.header.memo = ''
  bill.takeStored({ pictures: ['a'] })
  expect([bill.isChanged(), bill.header.pictures]).toEqual([false, ['a']])
  // Drawing a line may complete its fields.
  Object.assign(bill.lines[0] as Line, { amount: 0 })
  expect(bill.isChanged()).toBe(false)
  // A line that was opened and left unchanged is no edit either.
  Object.assign(bill.lines[1] as Line, { changeType: 'edit' })
  expect(bill.isChanged()).toBe(false)
  Object.assign(bill.lines[0] as Line, { amount: 3, changeType: 'edit' })
  expect(bill.isChanged()).toBe(true)
})

it("doesn't count values that the server has found for a line as an edit, even after a lost answer", async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  const [rice] = bill.lines as [Line]
  bill.showFound(rice, { amount: 12 })
  Object.assign(rice, { changeType: 'edit', goodsDTO: { id: 'rice', name: 'Rice' } })
  const audit = async () => {
    await save('A')(deepCopy(bill.payload()))
    Object.assign(stored.A ?? {}, { id: 'A', closed: true })
    for (const line of stored.A?.details ?? []) delete line.amount
    throw lost
  }
  await expect(bill.send(audit)).rejects.toBe(lost)
  await bill.catchUp()
  expect(bill.header.closed).toBe(true)
})

it("keeps the server's pictures if one was attached after a save that wasn't read yet", async () => {
  const bill = await openWithNewLine()
  await bill.send(save('A'))
  bill.takeStored({ pictures: ['removed by others since'] })
  await bill.catchUp()
  expect(bill.header.pictures).toEqual([])
})

it("keeps the user's changes, but no older values than the server's, when a second answer is lost", async () => {
  const bill = await openWithNewLine()
  bill.header.memo = 'typed'
  for (const picture of ['1', '2']) {
    await expect(bill.send(() => Promise.reject(lost))).rejects.toBe(lost)
    stored.A = { ...stored.A, pictures: [picture] }
    await bill.catchUp()
    expect(bill.header).toEqual({ memo: 'typed', pictures: [picture] })
  }
})

describe('after a lost answer, when others have changed the bill', () => {
  const sentButUnanswered = (arrives: boolean) => async (content: BillPayload<Header, Line>) => {
    if (arrives) await save('A')(deepCopy(content))
    throw lost
  }
  const type = (bill: { lines: Line[] }, index: number, amount: number) =>
    Object.assign(bill.lines[index] as Line, { amount, changeType: 'edit' })

  beforeEach(() => {
    const [rice, salt] = stored.A?.details ?? []
    Object.assign(rice?.goodsDTO ?? {}, { name: 'Rice' })
    Object.assign(salt?.goodsDTO ?? {}, { name: 'Salt' })
  })

  it.each([
    ['all that was typed, when nothing had arrived', false, '单据信息、Rice 7、Salt 9'],
    ['what was typed since', true, 'Salt 9'],
  ])('names %s, and sends nothing more', async (_what, arrives, names) => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    bill.header.memo = 'typed'
    type(bill, 0, 7)
    await expect(bill.send(sentButUnanswered(arrives))).rejects.toBe(lost)
    type(bill, 1, 9)
    Object.assign(stored.A ?? {}, { id: 'A', closed: true })

    const request = vi.fn()
    await expect(bill.send(request)).rejects.toBeInstanceOf(Stopped)
    expect(request).not.toHaveBeenCalled()
    expect(showAlert).toHaveBeenLastCalledWith({
      message: `单据状态已改变，以下修改无法保存：<br/>${names}<br/>请核对后再操作`,
    })
    expect([bill.header.closed, bill.isChanged()]).toEqual([true, false])
  })

  it('ends an action whose button is gone', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    await expect(bill.send(sentButUnanswered(true))).rejects.toBe(lost)
    await expect(bill.send(save('A'), { isOffered: () => false })).rejects.toBeInstanceOf(Stopped)
    expect(showAlert).toHaveBeenLastCalledWith({ message: '单据状态已改变，请核对后再操作' })
  })
})

describe('when others change the bill too', () => {
  const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
  const type = (line: Line | undefined, amount: number) =>
    Object.assign(line ?? {}, { amount, changeType: 'edit' })
  const theirs = () => stored.A?.details?.[0] as Line

  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
    return () => vi.useRealTimers()
  })
  async function open() {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    read.mockClear()
    return bill
  }

  it("stores the user's changes together with those of others", async () => {
    const bill = await open()
    type(bill.lines[1], 7)
    // The line was only opened.
    Object.assign(bill.lines[0] ?? {}, { changeType: 'edit' })
    expect(bill.payload().detailMdf).toHaveLength(1)
    Object.assign(stored.A ?? {}, { memo: 'theirs' })
    theirs().amount = 8
    await bill.send(save('A'))
    expect(stored.A).toMatchObject({ memo: 'theirs', details: [{ amount: 8 }, { amount: 7 }] })
    expect(read).toHaveBeenCalledTimes(1)
  })

  it('sends nothing over a bill that it could not read, and waits for a slow reading', async () => {
    const bill = await open()
    Object.assign(bill.lines[0] ?? {}, { limit: 7, changeType: 'edit' })
    theirs().amount = 8
    pass(60)
    const request = vi.fn(save('A'))
    read.mockRejectedValueOnce(lost)
    await expect(bill.send(request)).rejects.toBe(lost)

    let answer = () => {}
    read.mockReturnValueOnce(new Promise((done) => (answer = () => done(structuredClone(stored.A ?? {})))))
    const saving = bill.send(request)
    await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2))
    pass(10)
    expect(request).not.toHaveBeenCalled()
    answer()
    await saving
    expect(stored.A?.details?.[0]).toMatchObject({ amount: 8, limit: 7 })
  })

  it.each<[string, () => unknown, string]>([
    ['a new line', () => stored.A?.details?.push({ ...line('3'), amount: 4 }), '品项 4'],
    ['a line less', () => stored.A?.details?.pop(), '品项 删除'],
    ['an amount', () => (theirs().amount = 300), '品项 300'],
    ['a memo', () => Object.assign(stored.A ?? {}, { memo: 'theirs' }), ''],
  ])('decides nothing about %s that the user has not seen, and names it', async (_what, change, name) => {
    const bill = await open()
    const audit = vi.fn(async () => {})
    change()
    await expect(bill.send(audit, { decidedAt: Date.now() + 1 })).rejects.toBeInstanceOf(Stopped)
    expect(audit).not.toHaveBeenCalled()
    const named = name && `他人已修改：${name}<br/>`
    const message = `单据状态已改变，${named}请核对后再操作`
    expect(showAlert).toHaveBeenLastCalledWith({ message })
    pass(1)
    await bill.send(audit, { decidedAt: Date.now() + 1 })
    expect(audit).toHaveBeenCalledOnce()
  })

  it('ends a decision if others change the bill while a question is open', async () => {
    const bill = await open()
    const terms = { decidedAt: Date.now() }
    await bill.lookAgain(terms)
    theirs().amount = 300
    pass(10)
    await expect(bill.send(save('A'), terms)).rejects.toBeInstanceOf(Stopped)
    await bill.send(save('A'), terms)
    expect(read).toHaveBeenCalledTimes(2)
  })

  it('ends a decision if others have changed the bill before the retry after a lost answer', async () => {
    const bill = await open()
    type(bill.lines[1], 7)
    const request = async (content: BillPayload<Header, Line>) => {
      await save('A')(deepCopy(content))
      throw lost
    }
    await expect(bill.send(request)).rejects.toBe(lost)
    Object.assign(stored.A ?? {}, { sum: 7 })
    await bill.catchUp({ decidedAt: Date.now() })
    await expect(bill.send(request)).rejects.toBe(lost)
    theirs().amount = 300
    await expect(bill.catchUp({ decidedAt: Date.now() })).rejects.toBeInstanceOf(Stopped)
  })

  it.each([
    ['a line', 0, { amount: 300 }],
    ['a line', 0, { memo: 'old stock' }],
    ['a new line', 2, { amount: 300 }],
  ])(
    "ends a decision if others have changed %s since a save after which it couldn't be read",
    async (_which, place, change) => {
      Object.assign(theirs(), { amount: 3, memo: null })
      const bill = await open()
      type(bill.lines[1], 7)
      const saveAndDecide = { decidedAt: Date.now() }
      await bill.send(save('A'), saveAndDecide)
      // Computed by the server.
      theirs().limit = 3
      await bill.catchUp(saveAndDecide)
      Object.assign(bill.lines[0] ?? {}, { limit: 5, changeType: 'edit' })
      bill.lines.push({ uuid: 'x', changeType: 'add', goodsDTO: { id: 'tea' }, amount: 4 })
      await bill.send(save('A'))
      read.mockRejectedValueOnce(lost)
      await expect(bill.read()).rejects.toBe(lost)
      Object.assign(stored.A?.details?.[place] ?? {}, change)
      await expect(bill.catchUp({ decidedAt: Date.now() })).rejects.toBeInstanceOf(Stopped)
    },
  )

  it('allows a decision at the third try, though the server changes a field at each reading', async () => {
    const bill = await open()
    const tries = [1, 2, 3, 4].map((count) => async () => {
      pass(10)
      Object.assign(stored.A ?? {}, { count })
      await bill.lookAgain({ decidedAt: Date.now() })
    })
    const [first, second, third, fourth] = tries
    await expect(first?.()).rejects.toBeInstanceOf(Stopped)
    await expect(second?.()).rejects.toBeInstanceOf(Stopped)
    await third?.()
    theirs().amount = 300
    await expect(fourth?.()).rejects.toBeInstanceOf(Stopped)
  })

  it('ends a decision after each new correction of an amount', async () => {
    const bill = await open()
    const decide = () => {
      pass(10)
      return bill.lookAgain({ decidedAt: Date.now() })
    }
    for (const amount of [3, 30, 300]) {
      theirs().amount = amount
      await expect(decide()).rejects.toBeInstanceOf(Stopped)
      await decide()
    }
  })

  it("allows a decision if only the user's values and looked-up ones have changed", async () => {
    Object.assign(stored.A?.details?.[1] ?? {}, { limit: 3 })
    const bill = await open()
    type(bill.lines[0], 7)
    bill.showFound(bill.lines[1] as Line, { limit: 5 })
    bill.takeStored({ pictures: ['mine'] })
    Object.assign(theirs(), { storeAmount: 12, goodsDTO: { id: 'rice', imageUrls: ['?signed=2'] } })
    await bill.send(save('A'), { decidedAt: Date.now() + 1 })
    expect(theirs().amount).toBe(7)
  })

  it('keeps edits of a bill that was closed already when it was read', async () => {
    Object.assign(stored.A ?? {}, { id: 'A', closed: true })
    const bill = await open()
    bill.header.memo = 'typed'
    await bill.refresh()
    expect(bill.header.memo).toBe('typed')
  })

  it('removes a line with an amount corrected by others only once the user has seen that', async () => {
    Object.assign(theirs(), { goodsDTO: { id: 'rice', name: 'Rice' }, amount: 3 })
    const bill = await open()
    removeLine(bill.lines, bill.lines[0] as Line)
    theirs().amount = 300
    pass(60)
    await expect(bill.send(save('A'))).rejects.toBeInstanceOf(Stopped)
    const message = '单据状态已改变，以下修改无法保存：<br/>Rice 删除<br/>请核对后再操作'
    expect(showAlert).toHaveBeenLastCalledWith({ message })
    removeLine(bill.lines, bill.lines[0] as Line)
    await bill.send(save('A'))
    expect(stored.A?.details).toMatchObject([{ id: '2' }])
  })

  it("after a refusal, names changes that can't be stored any more, and stores the others", async () => {
    Object.assign(theirs().goodsDTO ?? {}, { name: 'Rice' })
    const bill = await open()
    type(bill.lines[0], 7)
    type(bill.lines[1], 9)
    const refusal = { message: '没有该明细' }
    const refuse = () => {
      stored.A?.details?.shift()
      return Promise.reject(refusal)
    }
    await expect(bill.send(refuse)).rejects.toBe(refusal)
    await bill.followRefusal(refusal)
    expect(showAlert).toHaveBeenLastCalledWith({
      message: '单据状态已改变，以下修改无法保存：<br/>Rice 7<br/>请核对后再操作',
    })
    await bill.followRefusal(refusal)
    await bill.send(save('A'))
    expect(stored.A?.details).toMatchObject([{ id: '2', amount: 9 }])
  })

  it('waits only a moment for the reading after a refusal', async () => {
    const bill = await open()
    read.mockImplementationOnce(untilAborted)
    const following = bill.followRefusal({ message: '单据正在结转' })
    pass(5)
    await following
    expect(read).toHaveBeenCalledOnce()
  })
})

it('keeps the keys of the lines when the bill is read again', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  const [first, second] = bill.lines
  await bill.read()
  expect([bill.lines[0] === first, bill.lines[1] === second]).toEqual([true, true])
})

it("closes the screen of a deleted bill, but not of one that can't be read", async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  const remove = () => Promise.reject(lost)
  await expect(bill.remove(remove)).rejects.toBe(lost)
  read.mockRejectedValueOnce(lost)
  await expect(bill.remove(remove)).rejects.toBe(lost)
  expect(bill.stage).toBe('open')
  read.mockRejectedValueOnce({ message: '单据不存在或已被删除' })
  await expect(bill.remove(remove)).rejects.toBeInstanceOf(Stopped)
  expect(bill.stage).toBe('left')
})

describe('a save in the background', () => {
  const type = (line: Line | undefined, amount: number) =>
    Object.assign(line ?? {}, { amount, changeType: 'edit' })

  it('counts only sent changes as saved, and holds up later requests', async () => {
    const bill = await openWithNewLine()
    type(bill.lines[0], 3)
    let arrive = () => {}
    bill.storeBehind((content) => new Promise<void>((done) => (arrive = () => done(save('A')(content)))))
    type(bill.lines[0], 5)

    const next = vi.fn(save('A'))
    const saving = bill.send(next)
    await new Promise((resolve) => setTimeout(resolve))
    expect(next).not.toHaveBeenCalled()
    arrive()
    await saving
    expect(stored.A?.details).toMatchObject([{ amount: 5 }, { id: '2' }, { id: 'new0' }])
  })

  it('leaves no changes if all were sent', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    expect(bill.isChanged()).toBe(false)
    type(bill.lines[0], 4)
    expect(bill.isChanged()).toBe(true)
  })

  it('overwrites no changes of others, though the user sees them only later', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    Object.assign(stored.A ?? {}, { memo: 'theirs' })
    Object.assign(stored.A?.details?.[0] ?? {}, { amount: 8 })
    type(bill.lines[1], 4)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    expect([bill.header.memo, bill.lines[0]?.amount]).toEqual(['', 3])
    type(bill.lines[1], 5)
    await bill.send(save('A'))
    expect(stored.A).toMatchObject({ memo: 'theirs', details: [{ amount: 8 }, { amount: 5 }] })
  })

  it('allows a decision after the save, but not after its correction by others', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    const theirs = stored.A?.details?.[0] as Line & { money?: number }
    theirs.money = 6
    Object.assign(stored.A ?? {}, { sum: 6 })
    const decision = () => ({ decidedAt: Date.now() + 1 })
    await bill.lookAgain(decision())
    type(bill.lines[0], 4)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    Object.assign(stored.A?.details?.[0] ?? {}, { amount: 8 })
    await expect(bill.lookAgain(decision())).rejects.toBeInstanceOf(Stopped)
  })

  it("doesn't count changes as saved in a line that others have deleted", async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    stored.A?.details?.shift()
    type(bill.lines[0], 3)
    bill.storeBehind(save('A'))
    await bill.catchUp()
    expect(bill.isChanged()).toBe(true)
  })

  it("isn't sent if the bill can't be read, and says so", async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    read.mockRejectedValueOnce({ message: 'unread' })
    const request = vi.fn()
    bill.storeBehind(request)
    await vi.waitFor(() => expect(showAlert).toHaveBeenLastCalledWith({ message: 'unread' }))
    expect([request.mock.calls.length, bill.isChanged()]).toEqual([0, true])
  })

  it("doesn't begin while a request is pending", async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    const endSending = beginSending()
    const request = vi.fn()
    bill.storeBehind(request)
    await bill.catchUp()
    endSending()
    expect(request).not.toHaveBeenCalled()
  })

  it('gives way to an action while the bill is being read for it', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    read.mockImplementationOnce(untilAborted)
    const request = vi.fn()
    bill.storeBehind(request)
    await bill.send(save('A'))
    expect(request).not.toHaveBeenCalled()
    expect(stored.A?.details?.[0]).toMatchObject({ amount: 3 })
  })

  it("takes its own counts for nobody else's after a lost answer", async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    type(bill.lines[1], 3)
    const loseAnswer = (content: BillPayload<Header, Line>) =>
      save('A')(content).then(() => Promise.reject(lost))
    bill.storeBehind(loseAnswer)
    await bill.catchUp()
    type(bill.lines[0], 5)
    bill.storeBehind(loseAnswer)
    await bill.catchUp()
    expect(stored.A?.details?.[0]).toMatchObject({ amount: 5 })
    type(bill.lines[0], 6)
    bill.storeBehind(() => Promise.reject(lost))
    await bill.catchUp()

    type(bill.lines[0], 7)
    removeLine(bill.lines, bill.lines[1] as Line)
    await bill.send(save('A'))
    expect(stored.A?.details).toMatchObject([{ amount: 7 }])

    await bill.read()
    type(bill.lines[0], 8)
    bill.storeBehind(loseAnswer)
    await bill.catchUp()
    type(bill.lines[0], 9)
    await bill.refresh()
    expect(bill.lines).toMatchObject([{ amount: 9 }])
  })

  it('shows a failure, and keeps all changes for the next save', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    type(bill.lines[0], 3)
    bill.storeBehind(() => Promise.reject({ message: 'refused' }))
    await vi.waitFor(() => expect(showAlert).toHaveBeenLastCalledWith({ message: 'refused' }))
    expect(bill.isChanged()).toBe(true)
  })
})

describe('a count that is saved between warehouses', () => {
  type Save = (bill: AnyBill) => Promise<unknown>
  const refusal = { errorCode: '1' }
  markShown(refusal)
  markShown(lost)
  const refuse: Save = (bill) => bill.send(() => Promise.reject(refusal as unknown as Error))
  const storeA: Save = (bill) => bill.send(save('A') as never)
  const storeUnread: Save = (bill) => storeA(bill).then(() => read.mockRejectedValueOnce(refusal))
  const storeUnsent: Save = (bill) => {
    read.mockRejectedValueOnce(refusal)
    return storeA(bill)
  }
  const storeUnanswered: Save = (bill) =>
    bill.send((content) => save('A')(content as never).then(() => Promise.reject(lost as unknown as Error)))
  const amounts = (lines?: Line[] | null) => lines?.map(({ amount }) => amount)

  /**
   * Counts the first goods, 5 and then 6, in a bill that also has 2 of new goods, while others type `theirs`. Each count is
   * saved `halfway`. Without a `last` save the user gives up.
   */
  async function count(theirs: Partial<Line>[], halfway: Save[], last?: Save) {
    const bill = await openWithNewLine()
    Object.assign(bill.lines[2] ?? {}, { amount: 2 })
    theirs.forEach((fields, place) => Object.assign(stored.A?.details?.[place] ?? {}, fields))
    const saves = [...halfway, last]
    const steps = { save: () => saves.shift()?.(bill), saved: [], left: [] }
    const counting = countIntoBill(bill as never, steps, async (storeHalfway) => {
      let lines: BillLine[] = bill.lines
      for (const index of halfway.keys()) {
        lines = deepCopy(lines)
        Object.assign(lines[0] ?? {}, { amount: 5 + index, changeType: 'edit' })
        lines = await storeHalfway(lines)
      }
      if (!last) throw new Stopped()
      return lines
    })
    await (last ? counting : expect(counting).rejects.toBeInstanceOf(Stopped))
    return bill
  }

  it.each<[string, Save, Partial<Line>[]]>([
    ['is refused', refuse, [{}, { amount: 9 }]],
    ["succeeds, but the bill can't be read", storeUnread, []],
    ['first tells of others', storeA, [{ amount: 7 }, { amount: 9 }]],
  ])('loses and doubles nothing if the save %s', async (_how, first, theirs) => {
    await count(theirs, [first], storeA)
    expect(amounts(stored.A?.details)).toEqual([5, theirs[1]?.amount, 2])
  })

  it.each<[string, Save[], number | undefined]>([
    ['refused', [refuse], undefined],
    ['saved, then refused', [storeA, refuse], 5],
    ["saved, though the bill couldn't be read, then refused", [storeUnread, refuse], 5],
    ["saved, then not sent, since the bill still can't be read", [storeUnread, storeUnsent], 5],
    ['saved without an answer, then refused', [storeUnanswered, refuse], 5],
  ])('leaves nothing of refused counts when the user gives up: %s', async (_how, halfway, amount) => {
    const bill = await count([{}, { amount: 9 }], halfway)
    expect(amounts(bill.lines)).toEqual([amount, 9, 2])

    Object.assign(bill.lines[1] ?? {}, { limit: 3, changeType: 'edit' })
    await storeA(bill)
    expect(amounts(stored.A?.details)).toEqual([amount, 9, 2])
  })

  it('stores the counts later if others have closed the bill, and opened it again', async () => {
    const storeIn =
      (header: object): Save =>
      (bill) => {
        Object.assign(stored.A ?? {}, header)
        return storeA(bill)
      }
    const close = storeIn({ id: 'A', closed: true })
    const reopen = storeIn({ id: undefined, closed: false })
    await count([{}, { amount: 9 }], [close], reopen)
    expect(amounts(stored.A?.details)).toEqual([5, 9, 2])
  })

  it('names what a colleague has changed, even if he has closed the bill and opened it again since', async () => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    const saves: Save[] = [(held) => held.send(() => Promise.reject(lost as unknown as Error)), storeA]
    const steps = { save: () => saves.shift()?.(bill), saved: [], left: [] }
    const counting = countIntoBill(bill as never, steps, async (storeHalfway) => {
      Object.assign(stored.A ?? {}, { id: 'A', closed: true })
      Object.assign(stored.A?.details?.[0] ?? {}, { amount: 7 })
      const lines = await storeHalfway(deepCopy(bill.lines))
      Object.assign(stored.A ?? {}, { id: undefined, closed: false })
      Object.assign(lines[0] ?? {}, { amount: 5, changeType: 'edit' })
      return lines
    })
    await expect(counting).rejects.toBeInstanceOf(Stopped)
    expect(stored.A?.details?.[0]).toMatchObject({ amount: 7 })
  })

  it('sends nothing to a bill that others have closed, and leaves no counts in it', async () => {
    const send = vi.fn(storeA)
    const closed = vi.fn((bill: AnyBill) => {
      Object.assign(stored.A ?? {}, { id: 'A', closed: true })
      return bill.send(send as never)
    })
    const bill = await count([], [closed, closed])
    expect(send).not.toHaveBeenCalled()
    expect(amounts(bill.lines)).toEqual([undefined, undefined])
  })
})

it.each([
  ['refused', { errorCode: '1' }, false],
  ['lost on its way', lost, false],
  ['answered by nobody', lost, true],
])('stores joined lines once when the first request is %s', async (_how, failure, arrives) => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  const join = (lines: Line[]): Line[] => {
    const isHeld = lines.some(({ goodsDTO }) => goodsDTO?.id === 'tea')
    return isHeld ? lines : [...lines, { uuid: 'x', goodsDTO: { id: 'tea' }, changeType: 'add' }]
  }
  const request = async (content: BillPayload<Header, Line>) => {
    if (arrives) await save('A')(content)
    throw failure
  }
  await expect(bill.storeJoined(join, request)).rejects.toBe(failure)
  expect(bill.lines).toHaveLength(2)
  await bill.storeJoined(join, save('A'))
  expect(stored.A?.details).toHaveLength(3)
})

it('asks before it stores joined lines with a supplier that others have changed meanwhile, and keeps theirs', async () => {
  const bill = useBillEditor(family, 'B')
  bill.linesDependOn('memo')
  await bill.read()
  stored.B = { memo: 'others', details: [] }
  const join = (): Line[] => [{ uuid: 'x', goodsDTO: { id: 'tea' }, changeType: 'add' }]
  await expect(bill.storeJoined(join, save('B'))).rejects.toBeInstanceOf(Stopped)
  expect(stored.B).toEqual({ memo: 'others', details: [] })
  await bill.storeJoined(join, save('B'))
  expect(stored.B).toMatchObject({ memo: 'b', details: [{ goodsDTO: { id: 'tea' } }] })
})

describe('a new bill', () => {
  const businessDate = 1_766_000_000_123
  const listed = { id: 'made', businessDate }
  const making = { ...family, findListed: vi.fn(async () => [listed] as object[]) }
  const header = { memo: '', businessDate }

  it.each([true, false])(
    'is made once and saved from then on, when an answer is lost (arrived: %s)',
    async (arrives) => {
      making.findListed.mockResolvedValueOnce(arrives ? [listed] : [])
      const bill = useBillEditor(making)
      bill.start(header, [{ uuid: '', changeType: 'add', goodsDTO: { id: 'rice' }, amount: 1 }])
      const made = { ...header, pictures: ['filled in by the server'] }
      stored.made = { ...made, details: [line('1', { goodsDTO: { id: 'rice' }, amount: 1 })] }
      await expect(bill.make(() => Promise.reject(lost))).rejects.toBe(lost)

      // The user corrects the amount and goes on.
      Object.assign(bill.lines[0] as Line, { amount: 5 })
      await bill.catchUp({ decidedAt: Date.now() })
      expect([bill.id, bill.isChanged(), bill.payload().detailAdd?.length]).toEqual(
        arrives ? ['made', true, undefined] : ['', true, 1],
      )
      if (!arrives) return
      await bill.send(save('made'))
      expect(stored.made?.details).toMatchObject([{ id: '1', amount: 5 }])
    },
  )
})

it('leaves the lines alone under a popup that was opened while they were read again', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  Object.assign(stored.A?.details?.[0] ?? {}, { amount: 8 })
  const refreshing = bill.refreshBehind()
  openPopups.push({ shown: true } as (typeof openPopups)[number])
  await refreshing
  openPopups.pop()
  expect(bill.lines[0]?.amount).toBeUndefined()
})

it("doesn't change the screen when it completes the content of a request", async () => {
  const completeLines = (lines: readonly Line[]) => lines.forEach((sent) => (sent.amount = 7))
  const bill = useBillEditor({ ...family, completeLines }, 'A')
  await bill.read()
  Object.assign(bill.lines[0] as Line, { amount: 3, changeType: 'edit' })
  await expect(bill.send(() => Promise.reject({ errorCode: '1' }))).rejects.toBeDefined()
  expect([bill.payload().detailMdf?.[0]?.amount, bill.lines[0]?.amount]).toEqual([7, 3])
})

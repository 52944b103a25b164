import { beforeEach, expect, it, vi } from 'vitest'
import { deepCopy } from '@/core/pure/records'
import { defineFamily, type SentBill } from './family'
import type { BillLine } from './lines'
import { useBillEditor, type BillPayload } from './useBillEditor'

interface Header {
  memo?: string
  pictures?: string[]
}
interface Line extends BillLine {
  amount?: number
}

const line = (id: string, more: Partial<Line> = {}): Line => ({ uuid: '', id, ...more })

/** What the server holds. It appends blindly what it is told to add, and refuses lines that it doesn't have. */
let stored: Record<string, SentBill<Header, Line>>
const read = vi.fn(async (id: string) => structuredClone(stored[id]))

const family = defineFamily<Header, Line>({
  list: 'bills',
  details: 'billDetails',
  title: 'Bill',
  rights: 'bill',
  read,
  isEditable: () => true,
})

const save =
  (id: string) =>
  async ({ detailAdd, detailMdf, detailDel }: BillPayload<Header, Line>) => {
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
    stored[id] = { ...stored[id], details: [...kept.map(change), ...added] }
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

it.each(['arrived', 'did not arrive'])(
  'stores each line once, as it was typed last, when the answer to a save is lost that %s',
  async (how) => {
    const bill = useBillEditor(family, 'A')
    await bill.read()
    const goods = (id: string): Line => ({ uuid: id, goodsDTO: { id }, amount: 1, changeType: 'add' })
    const remove = (index: number) => bill.removeLine(bill.lines[index] as Line)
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

it('keeps what was typed when a save is refused', async () => {
  const bill = await openWithNewLine()
  await expect(bill.send(() => Promise.reject({ errorCode: '405' }))).rejects.toBeDefined()
  expect(bill.payload().detailAdd).toHaveLength(1)
  expect(read).toHaveBeenCalledTimes(1)
})

it('shows another bill only when it has arrived, and drops an answer that was overtaken', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  read.mockRejectedValueOnce(lost)
  await expect(bill.read('B')).rejects.toBe(lost)
  expect([bill.id, bill.lines.length]).toEqual(['A', 2])

  let answerLate = (_bill: SentBill<Header, Line>) => {}
  read.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  void bill.read('A')
  await bill.read('B')
  answerLate({ details: [line('late')] })
  await new Promise((resolve) => setTimeout(resolve))
  expect([bill.id, bill.header, bill.lines]).toEqual(['B', { memo: 'b' }, []])
})

it('has lines until the last one is removed', async () => {
  const bill = await openWithNewLine()
  bill.removeLine(bill.lines[0] as Line)
  expect(bill.hasLines()).toBe(true)
  bill.clearLines()
  expect([bill.hasLines(), bill.payload().detailDel?.length]).toEqual([false, 2])
})

it('counts an edit as a change, and its undoing not', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  bill.header.memo = 'x'
  expect(bill.isChanged()).toBe(true)
  bill.header.memo = ''
  bill.takeStored({ pictures: ['a'] })
  expect([bill.isChanged(), bill.header.pictures]).toEqual([false, ['a']])
  Object.assign(bill.lines[0] as Line, { amount: 3 })
  expect(bill.isChanged()).toBe(true)
})

it('keeps what was typed, and nothing older than the server has, when a second answer is lost', async () => {
  const bill = await openWithNewLine()
  bill.header.memo = 'typed'
  for (const picture of ['1', '2']) {
    await expect(bill.send(() => Promise.reject(lost))).rejects.toBe(lost)
    stored.A = { ...stored.A, pictures: [picture] }
    await bill.catchUp()
    expect(bill.header).toEqual({ memo: 'typed', pictures: [picture] })
  }
})

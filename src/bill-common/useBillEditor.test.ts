import { beforeEach, expect, it, vi } from 'vitest'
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

/** What the server holds. It appends blindly what it is told to add. */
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

const save = (id: string) => async (content: BillPayload<Header, Line>) => {
  const added = (content.detailAdd ?? []).map((_, index) => line(`new${index}`))
  stored[id]?.details?.push(...added)
}

const lost = { code: 5000, message: '请求失败！' }

beforeEach(() => {
  stored = { A: { memo: '', details: [line('1'), line('2')] }, B: { memo: 'b', details: [] } }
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
  'stores a new line once when the answer to a save is lost that %s',
  async (how) => {
    const bill = await openWithNewLine()
    const request = async (content: BillPayload<Header, Line>) => {
      if (how === 'arrived') await save('A')(content)
      throw lost
    }
    await expect(bill.send(request)).rejects.toBe(lost)
    expect(bill.isChanged()).toBe(true)
    await bill.send(save('A'))
    expect(stored.A?.details).toHaveLength(3)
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
  await Promise.resolve()
  expect([bill.id, bill.header, bill.lines]).toEqual(['B', { memo: 'b' }, []])
})

it('counts an edit as a change, and its undoing not', async () => {
  const bill = useBillEditor(family, 'A')
  await bill.read()
  bill.header.memo = 'x'
  expect(bill.isChanged()).toBe(true)
  bill.header.memo = ''
  bill.takeStored({ pictures: ['a'] })
  expect([bill.isChanged(), bill.header.pictures]).toEqual([false, ['a']])
})

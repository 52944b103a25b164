import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import type { BillLine } from '../lines'
import { refuseZero, unlessZero, type AmountRow, type CellDefinition } from './cell'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import LineCell from './LineCell.vue'

type Line = BillLine & { money: number; amount: number; pieces: number }

const draw = (line: Line, cell: CellDefinition<Line>, disabled = false) =>
  mount(LineCell<Line>, {
    props: { line, cell, disabled },
    global: { components: { ...startTags, ...screenTags } },
    attachTo: document.body,
  })

test('does not change a line when a field gets the focus, even if its amount couldn’t be typed', async () => {
  const line: Line = reactive({ uuid: '1', id: 'saved', money: -5, amount: 2e9, pieces: 1.23456 })
  const sent = { ...line }
  const fields = ['money', 'amount', 'pieces'] as const
  const drawn = draw(line, { rows: fields.map((field) => ({ label: '', field })) })
  await drawn.get('input').trigger('focus')
  expect(line).toEqual(sent)
})

test('does not mark a read-only line as edited when it is opened', async () => {
  const line: Line = reactive({ uuid: '1', id: 'saved', money: 0, amount: 7, pieces: 0 })
  const edit = vi.fn()
  await draw(line, { rows: [], edit }, true).get('[aria-label=查看]').trigger('click')
  expect([edit.mock.calls.length, line.changeType]).toEqual([1, undefined])
})

test('does not mark a line as edited when it refuses a tap at the amount 0', async () => {
  const tapped = vi.fn()
  const cell: CellDefinition<Line> = {
    rows: [{ label: '', field: 'amount', changeUnit: unlessZero('amount', tapped) }],
    edit: unlessZero('amount', tapped),
  }
  for (const amount of [0, 7]) {
    const line: Line = reactive({ uuid: '1', id: 'saved', money: 0, amount, pieces: 0 })
    const drawn = draw(line, cell)
    await drawn.get('[aria-label=编辑]').trigger('click')
    await drawn.get('button.unit').trigger('click')
    expect([tapped.mock.calls.length, line.changeType]).toEqual(amount ? [2, 'edit'] : [0, undefined])
  }
})

test('locks the unit together with the amount, unless the row leaves it free', () => {
  const line: Line = { uuid: '1', money: 0, amount: 3, pieces: 0 }
  const amount = { label: '', field: 'amount', changeUnit: () => {} } as const
  const offersUnits = (row: Pick<AmountRow<Line>, 'locked' | 'freeUnit'>) =>
    draw(line, { rows: [{ ...amount, ...row }] })
      .find('button.unit')
      .exists()
  const locked = () => true
  expect([{}, { locked }, { locked, freeUnit: true }].map(offersUnits)).toEqual([true, false, true])
})

test('tells `leave` what the line was if the user has typed another amount', async () => {
  const line: Line = reactive({ uuid: '1', id: 'saved', money: 0, amount: 7, pieces: 0 })
  const left: unknown[] = []
  const cell: CellDefinition<Line> = {
    rows: [{ label: '', field: 'amount' }],
    leave: (_line, _field, before) => left.push(before?.amount),
  }
  const input = draw(line, cell).get('input')
  for (const typed of [['7'], ['8'], ['', '8'], ['9']]) {
    await input.trigger('focus')
    for (const text of typed) await input.setValue(text)
    await input.trigger('blur')
    await flushPromises()
  }
  expect(left).toEqual([undefined, 7, undefined, 8])
})

test('leaves no trace of numbers that the user only passes, or that are refused', async () => {
  const sent = { uuid: '1', id: 'saved', money: 30, amount: 10, pieces: 7 }
  const line: Line = reactive({ ...sent })
  /** A line with the mark that is as it was sent counts as unchanged. */
  const opened = { ...sent, changeType: 'edit' }
  const drawn = draw(line, {
    rows: [
      {
        label: '',
        field: 'amount',
        change: (typed) =>
          Object.assign(typed, { money: typed.amount * 3, pieces: typed.pieces + Number(typed.amount) }),
      },
      { label: '', field: 'pieces' },
    ],
    async leave(left) {
      refuseZero(left, 'amount', 'Count!')
    },
  })
  const [amount, pieces] = drawn.findAll('input')
  const type = async (text: string) => {
    amount?.element.focus()
    await amount?.setValue(text)
    pieces?.element.focus()
    await flushPromises()
  }
  await amount?.setValue('1')
  expect(line).toMatchObject({ money: 3, pieces: 8, changeType: 'edit' })
  await amount?.setValue('10')
  expect(line).toEqual(opened)

  await type('0')
  expect([line.money, document.activeElement]).toEqual([0, amount?.element])
  await type('10')
  expect(line).toEqual(opened)
  for (const text of ['1', '12']) await amount?.setValue(text)
  expect(line).toMatchObject({ money: 36, pieces: 19 })
})

test.each([
  [10.0077, '10', ['1', '10', '10.5', '10'], false],
  [3.0077, '3', ['3'], false],
  [3.003, '3', ['3'], true],
  [3.3333, '3.33', ['3', '3.3', '3.33'], true],
])(
  'stores what is typed over %d, also if the field has shown just that',
  async (amount, shown, typed, rounds) => {
    const line: Line = reactive({ uuid: '1', id: 'saved', money: 0, amount, pieces: 0 })
    const input = draw(line, { rows: [{ label: '', field: 'amount', decimals: () => 2, rounds }] }).get(
      'input',
    )
    await input.trigger('focus')
    expect(input.element.value).toBe(shown)
    for (const text of typed) {
      await input.setValue(text)
      expect([line.amount, input.element.value]).toEqual([Number(text), text])
    }
  },
)

test('returns the focus to the refused amount, even after another input has reappeared', async () => {
  const line: Line = reactive({ uuid: '1', money: 5, amount: 0, pieces: 2 })
  const cell: CellDefinition<Line> = {
    rows: [
      { label: 'Money', field: 'money', locked: ({ amount }) => amount === 0 },
      { label: 'Amount', field: 'amount' },
      { label: 'Pieces', field: 'pieces' },
    ],
    leave: (left) => refuseZero(left, 'pieces', 'Count the pieces!'),
  }
  const drawn = draw(line, cell)
  line.amount = 3
  await flushPromises()
  const [, , pieces] = drawn.findAll('input')
  await pieces?.trigger('focus')
  await pieces?.setValue('0')
  await pieces?.trigger('blur')
  await flushPromises()
  expect(document.activeElement).toBe(pieces?.element)
})

test('returns the focus only once when the next line would be refused, too', async () => {
  let refusals = 0
  const cell: CellDefinition<Line> = {
    rows: [{ label: 'Amount', field: 'amount' }],
    async leave() {
      if (++refusals < 9) throw new WrongAmount('amount')
    },
  }
  const [first, next] = ['1', '2'].map((uuid) => {
    const line: Line = reactive({ uuid, money: 0, amount: 0, pieces: 0 })
    return draw(line, cell).get('input').element
  })
  first?.focus()
  next?.focus()
  await flushPromises()
  expect(document.activeElement).toBe(first)
  expect(refusals).toBe(1)
})

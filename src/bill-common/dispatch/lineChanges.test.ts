import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import type { DispatchLine } from './dispatchLine'
import { lineChanges } from './lineChanges'

vi.mock('@/device/bridge', () => ({ $qyNative: {} }))

interface Line extends DispatchLine {
  assistWait?: number
}

const sent = (fields: Partial<Line> = {}): Line => ({
  ...{ id: '1', uuid: '', busUnitAmount: 9, waitAmount: 5, assistUnit: '只', assistWait: 2 },
  ...{ supplierDTO: { id: 'a', name: 'A' }, priceWithTax: 1 },
  ...fields,
})

function open(fields?: Partial<Line>) {
  const changes = lineChanges<Line>({ field: 'assistWait', rulesOf: () => undefined }, ['waitAmount'])
  const arrive = (line: Line) => {
    changes.settle(line)
    return line
  }
  const held = arrive(sent(fields))
  return { ...changes, held: changes.follow(held, held), arrive }
}

beforeEach(() => store.SETSTATE({ systemParams: { sysOpenAssistUnitAmount: true }, sysPointSize: 2 }))

test.each([
  [{ waitAmount: 7 }, { waitAmount: 7, assistWait: 2, supplierDTO: { id: 'b' }, priceWithTax: 3 }],
  [
    { supplierDTO: { id: 'c', name: 'C' } },
    { waitAmount: 6, assistWait: 4, supplierDTO: { id: 'c' }, priceWithTax: 1 },
  ],
  [{}, { waitAmount: 6, assistWait: 4, supplierDTO: { id: 'b' }, priceWithTax: 3 }],
])('keeps the user’s change to %o beside the changes of others', (edit, expected) => {
  const { held, follow, arrive, isSeen, takeContested } = open()
  Object.assign(held, edit)
  const theirs = { waitAmount: 6, assistWait: 4, supplierDTO: { id: 'b', name: 'B' }, priceWithTax: 3 }
  expect(isSeen(held, arrive(sent(theirs)))).toBe(false)
  expect(follow(held, arrive(sent(theirs)))).toMatchObject(expected)
  expect(takeContested()).toEqual(Object.keys(edit).length ? [expect.any(String)] : [])
  expect(isSeen(held, arrive(sent(theirs)))).toBe(true)
})

test('tells an amount that was only filled in on the screen from a stored one', () => {
  store.systemParams.sysAssistAmountMustFill = true
  const { held, isCompleted, keep } = open({ assistWait: 0 })
  expect([held.assistWait, isCompleted(held)]).toEqual([1, true])
  keep(held)
  expect(isCompleted(held)).toBe(false)
  const other = open()
  expect(other.isCompleted(other.held)).toBe(false)
})

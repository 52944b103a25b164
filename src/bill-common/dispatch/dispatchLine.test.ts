import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { followEdit, settleFigures, type DispatchLine, type SecondAmount } from './dispatchLine'

vi.mock('@/device/bridge', () => ({ $qyNative: {} }))

interface Line extends DispatchLine {
  hasAssistUnit?: boolean
  assistUnitRatio?: number
  assistWait?: number
}

const second: SecondAmount<Line> = { field: 'assistWait', rulesOf: (line) => line }

const line = (fields: Partial<Line>): Line => ({
  ...{ id: '1', uuid: '1', assistUnit: '只', hasAssistUnit: true, assistUnitRatio: 2 },
  ...{ unitDTO: { value: 1 }, assistUnitAmount: 50 },
  ...fields,
})

beforeEach(() => {
  const systemParams = { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 0, sysAssistAmountDecimal: 2 }
  store.SETSTATE({ systemParams, sysPointSize: 2 })
})

test('updates the second amount to be supplied, and keeps the ordered one', () => {
  const typed = line({ waitAmount: '5', assistWait: 0 })
  followEdit(typed, second, 'amount')
  expect(typed).toMatchObject({ waitAmount: '5', assistWait: 3, assistUnitAmount: 50 })

  store.systemParams.sysAssistAmountRule = 1
  typed.assistWait = 4
  followEdit(typed, second, 'assistAmount')
  expect(typed).toMatchObject({ waitAmount: 8, assistWait: 4, assistUnitAmount: 50 })
})

test.each([
  ['a second amount that must be filled in starts at 1', { assistWait: 0 }, 1],
  ['an amount from the server is kept', { assistWait: 3 }, 3],
  ['goods without a second unit need none', { assistWait: undefined, assistUnit: '' }, 0],
])('%s', (_name, fields, expected) => {
  store.systemParams.sysAssistAmountMustFill = true
  const arrived = line({ waitAmount: 1.005, ...fields })
  settleFigures(arrived, second, ['waitAmount', 'busUnitAmount'])
  expect(arrived).toMatchObject({ waitAmount: 1.01, busUnitAmount: 0, assistWait: expected })
})

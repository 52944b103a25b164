import { beforeEach, expect, it } from 'vitest'
import { newDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { datePicker } from '@/ui/popups/choices'
import type { ShowRow } from '@/ui/rows/rows'
import { listDefinition } from './list'

beforeEach(() => store.$reset())

const { filter, applyPreset } = listDefinition()

it.each([
  ['an early start date moves the end date', 0, '2026-01-05 08:30', ['2026-01-05 08:30', '2026-02-05 23:59']],
  [
    'an end date before the start date moves the start date',
    1,
    '2026-02-20 18:00',
    ['2026-01-20 00:00', '2026-02-20 18:00'],
  ],
  [
    'a date within the month changes nothing else',
    0,
    '2026-03-01 06:00',
    ['2026-03-01 06:00', '2026-03-15 23:59'],
  ],
])('%s', async (_what, place, picked, range) => {
  for (const [begin, end] of [
    ['businessDateStart', 'businessDateEnd'],
    ['arriveDateStart', 'arriveDateEnd'],
  ] as const) {
    const form = { [begin]: '2026-03-10 00:00', [end]: '2026-03-15 23:59' }
    const dates = filter.rows.filter(({ label }) => ['起始时间', '结束时间'].includes(label))
    const row = dates[place + (begin === 'businessDateStart' ? 0 : 2)] as ShowRow<object>
    const done = row.tap?.(form)
    datePicker.confirm(newDate(picked))
    await done
    expect([form[begin], form[end]]).toEqual(range)
  }
})

it("lists the bills that wait for the user's approval, and shows that in the filter", () => {
  const choices: (string | null)[] = [null, null]
  let form = {}
  const roles = [
    { id: 'r1', name: '店长' },
    { id: 'r2', name: '财务' },
  ]
  applyPreset?.(
    {
      initFilter: true,
      billState: '0',
      viewState: '1',
      viewStateName: '待处理',
      selectedProgRoleData: roles,
    },
    { choices, confirm: (values) => (form = { ...filter.reset({}), ...values }) },
  )
  expect(choices).toEqual(['0', null])
  expect(form).toMatchObject({ viewState: { name: '待处理' }, progressRoleId: roles })
  expect(filter.body(form)).toMatchObject({ viewState: '1', progressRoleId: 'r1,r2', progress: null })
})

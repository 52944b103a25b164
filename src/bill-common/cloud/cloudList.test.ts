import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { emptyFilter, openPeriod } from './cloudList'

it.each([
  ['2026-01-05', '2026-01-06'],
  ['2026-01-31', '2026-01-31'],
  ['', ''],
])('a period that was read yesterday, with the end "%s", ends on "%s" today', (end, shown) => {
  vi.useFakeTimers({ now: new Date(2026, 0, 6, 0, 47) })
  store.SET_SYSTEM_PARAMS_CLD({ state: { businessDateStart: '2025-12-06', businessDateEnd: end } })
  expect(openPeriod()).toEqual({ businessDateStart: '2025-12-06', businessDateEnd: shown })
  expect(emptyFilter()).toMatchObject({ beginDate: '2025-12-06', endDate: shown })
  vi.useRealTimers()
})

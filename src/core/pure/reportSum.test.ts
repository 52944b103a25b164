import { expect, it } from 'vitest'
import { reportSumAddUnitFunc } from './reportSum'

it('sums up a report', () => {
  const columns = ['name', 'money', 'count', 'memo'].map((property) => ({ property }))
  const data = [
    { name: '米', money: 10, count: 1.5, memo: '新' },
    { name: '油', money: 2.345, count: 2 },
    { name: '盐', money: '', count: 'x' },
  ]
  expect(reportSumAddUnitFunc({ columns, data }, ['money'])).toEqual(['合计', '12.35 元', '3.5', ''])
  expect(reportSumAddUnitFunc({ columns, data: [] }, ['money'])).toEqual(['合计', '', '', ''])
})

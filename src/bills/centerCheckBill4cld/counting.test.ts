import { expect, test } from 'vitest'
import { store } from '@/core/state/store'
import { count, dropLoneMarks, numberAdded } from './counting'
import type { CountField, Line } from './family'

const inOneUnit = {
  busUnit1: '千克',
  busUnit2: '千克',
  busUnitRatio: 1,
  assistUnit: '只',
  assistUnitRatio: 2,
}

test.each<[string, Partial<Line>, CountField, object]>([
  ['calculates the assist amount from the only unit', {}, 'busFactAmount1', { assistFactAmount: '1.5000' }],
  [
    'leaves the assist amount alone where there are two units',
    { busUnit2: '箱' },
    'busFactAmount1',
    { assistFactAmount: 4 },
  ],
  [
    'leaves the assist amount alone without a ratio',
    { assistUnitRatio: 0 },
    'busFactAmount1',
    { assistFactAmount: 4 },
  ],
  ['calculates the difference in each unit', { busBillAmount2: 1 }, 'busFactAmount2', { busDiffAmount2: 2 }],
])('%s', (_what, more, field, result) => {
  store.ADD_SYSTEM_PARAMS_CLD({ state: { centerCheck_isAmountToAssint: '1' } })
  const line: Line = { uuid: '1', id: 'saved', assistFactAmount: 4, ...inOneUnit, ...more }
  count(line, field, '3')
  expect(line).toMatchObject({ [field]: '3', changeType: 'edit', ...result })
})

test.each([
  [[], '1'],
  [[{ uuid: '1' }], 1],
  [
    [
      { uuid: '1', num: '4' },
      { uuid: '2', num: 9 },
    ],
    5,
  ],
])('lines that are added together to %j get the number %j', (held, num) => {
  const lines: Line[] = [
    { uuid: '3', changeType: 'add' },
    { uuid: '4', num: 2 },
  ]
  numberAdded(held, lines)
  expect(lines.map((line) => line.num)).toEqual([num, 2])
})

test('sends 0 in place of a lone point or minus', () => {
  const lines: Line[] = [{ uuid: '1', busFactAmount1: '.', busFactAmount2: '-' }]
  dropLoneMarks(lines)
  expect(lines).toEqual([{ uuid: '1', busFactAmount1: 0, busFactAmount2: 0 }])
})

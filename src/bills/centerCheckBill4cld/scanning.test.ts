import { expect, test } from 'vitest'
import type { Line } from './family'
import { fileScanned } from './scanning'

const soy = { id: 'soy' }
const inBoxes = { busUnit1: '箱', busFactAmount1: '4', busUnit2: '瓶', busFactAmount2: 5 }
const aBottle = { busUnit1: '瓶', busUnit2: '瓶', busFactAmount1: 1 }

test.each<[string, Partial<Line>, Partial<Line>, boolean, [unknown, unknown]]>([
  ['adds a bottle to the bottles', inBoxes, aBottle, false, ['4', 6]],
  ['replaces the count of bottles by the scanned bottle', inBoxes, aBottle, true, ['4', 1]],
  [
    'adds an amount in an unknown unit to the first count',
    inBoxes,
    { ...aBottle, busUnit1: '桶', busUnit2: '桶' },
    false,
    [5, 5],
  ],
  ['adds each amount to its unit', inBoxes, { ...aBottle, busUnit2: '箱', busFactAmount2: 2 }, false, [6, 6]],
  [
    'brings a removed line back without its old count',
    { ...inBoxes, changeType: 'del' },
    aBottle,
    false,
    [0, 1],
  ],
])('%s', (_what, held, scanned, replaces, counts) => {
  const lines: Line[] = [{ uuid: '1', id: 'saved', goodsDTO: soy, ...held }]
  fileScanned(lines, { uuid: '2', goodsDTO: soy, ...scanned }, replaces)
  expect(lines).toHaveLength(1)
  expect([lines[0]?.busFactAmount1, lines[0]?.busFactAmount2]).toEqual(counts)
  expect(lines[0]?.changeType).toBe('edit')
})

import { expect, it } from 'vitest'
import { pairOf } from '../lines'
import { byPairs } from './byPairs'

it('puts the lines of a receiving warehouse together, by the sending one', () => {
  const sorted = byPairs(['bx', 'ay', 'ax', 'bx', 'by'], ([out, into]) => pairOf({ id: out }, { id: into }))
  expect(sorted).toEqual(['bx', 'bx', 'ax', 'by', 'ay'])
})

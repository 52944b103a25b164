import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { useKeystrokes } from './keystrokes'

it('keeps what others change in the record between two keys', () => {
  const line = reactive({ amount: 10, pieces: 7, limit: 0, unit: 'kg' })
  const { type } = useKeystrokes()
  const press = (amount: number) =>
    type(line, 'amount', () => Object.assign(line, { amount, pieces: line.pieces + amount }))
  press(1)
  line.limit = 50
  press(12)
  expect(line).toEqual({ amount: 12, pieces: 19, limit: 50, unit: 'kg' })

  // Figures that were converted meanwhile are the ones to start from.
  Object.assign(line, { amount: 12000, pieces: 20, unit: 'g' })
  press(5)
  expect(line).toEqual({ amount: 5, pieces: 25, limit: 50, unit: 'g' })
})

import { expect, it, vi } from 'vitest'
import { openPopups } from '@/ui/popups/popups'
import type { BillLine, House } from '../lines'
import { fillHouse, type FillHouseOptions } from './fillHouse'

interface Line extends BillLine {
  house: House
}

it('keeps the removal of a warehouse if the user goes on to another one, even if he picks nothing there', async () => {
  const lineFor = (id: string): Line => ({ uuid: id, house: { id } })
  const bill = { lines: [lineFor('kitchen'), lineFor('bar')] }
  const options = {
    houseOf: ({ house }: Line) => house,
    picker: () => ({}),
  } as unknown as FillHouseOptions<Line>

  const filled = fillHouse(bill, options)
  openPopups.at(-1)?.answer({ house: { id: 'bar' }, lines: [lineFor('bar')] })
  await vi.waitFor(() => expect(openPopups).toHaveLength(2))
  openPopups.at(-1)?.decline()
  await expect(filled).rejects.toThrow()
  expect(bill.lines.map(({ uuid }) => uuid)).toEqual(['bar'])
})

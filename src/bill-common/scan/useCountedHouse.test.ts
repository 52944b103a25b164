import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { deepCopy } from '@/core/pure/records'
import { Stopped, showConfirm } from '@/ui/messages'
import { lookUp } from '@/ui/popups/lookUp'
import { startCount, type CountedLine, type ScanCount } from './count'
import { useCountedHouse } from './useCountedHouse'

vi.mock('@/ui/popups/lookUp', () => ({ lookUp: vi.fn() }))
vi.mock(import('@/ui/messages'), async (load) => ({ ...(await load()), showConfirm: vi.fn() }))

type Line = CountedLine & { amount: number; house: string }

const save = vi.fn<(lines: Line[]) => Promise<Line[]>>()
const count = {
  amount: 'amount',
  houseOf: ({ house }: Line) => ({ id: house }),
  setAmount: (line: Line, amount: number) => Object.assign(line, { amount }),
  houses: { lookup: {}, save },
} as unknown as ScanCount<CountedLine>

/** Opens a count in which three pieces were counted in the kitchen. */
async function open() {
  const lines = ref<CountedLine[]>([
    { uuid: 'a', amount: 5, house: 'kitchen' } as Line,
    { uuid: 'b', amount: 2, house: 'bar' } as Line,
  ])
  for (const line of lines.value) startCount(line, count)
  const counted = useCountedHouse(lines, count)
  await counted.openHouse()
  Object.assign(lines.value[0] ?? {}, { scanAmount: 3 })
  const shown = () => (lines.value as Line[]).map(({ amount, scanAmount }) => [amount, scanAmount])
  return { ...counted, shown }
}

beforeEach(() => {
  vi.mocked(lookUp).mockResolvedValue({ id: 'bar' })
  vi.mocked(showConfirm).mockResolvedValue()
  save.mockImplementation((lines) => Promise.resolve(deepCopy(lines)))
})

test('saves before the next warehouse, and continues from the saved amounts', async () => {
  const { house, changeHouse, shown } = await open()
  expect(house.value.id).toBe('kitchen')
  await changeHouse()
  expect(house.value.id).toBe('bar')
  expect(save.mock.lastCall?.[0]).toMatchObject([{ amount: 3, additional: { redScan: 1 } }, { amount: 2 }])
  expect(shown()[0]).toEqual([3, 3])
})

test('drops counts that the user doesn’t save, unless he stays', async () => {
  const refused = await open()
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped())
  await refused.changeHouse()
  expect(refused.shown()[0]).toEqual([5, undefined])

  const left = await open()
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped(true))
  await expect(left.changeHouse()).rejects.toBeInstanceOf(Stopped)
  expect([left.house.value.id, left.shown()[0]]).toEqual(['kitchen', [5, 3]])
})

import { expect, test } from 'vitest'
import { ref } from 'vue'
import { useTicks, type TickedLine } from './useTicks'

test.each([
  [{}, [false, true]],
  [{ unticksHidden: true }, [false, false]],
])('ticks the lines that a search shows, and clears the right ticks with %j', (options, left) => {
  const lines = ref<TickedLine[]>([{ uuid: '1' }, { uuid: '2', checked: true }])
  const [shown] = lines.value
  const { tickAll, tickedLines } = useTicks(lines, ref(shown ? [shown] : []), options)
  tickAll()
  expect(tickedLines()).toHaveLength(2)
  tickAll()
  expect(lines.value.map(({ checked }) => checked)).toEqual(left)
})

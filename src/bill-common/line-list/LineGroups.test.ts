import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick, reactive } from 'vue'
import { newLineKey } from '@/core/pure/keys'
import { screenTags } from '@/ui/kit/screenTags'
import { liveLines, markEdited, removeLine, type BillLine, type House } from '../lines'
import LineGroups from './LineGroups.vue'

test('keeps a warehouse folded while lines are edited or removed, and unfolds it for other lines', async () => {
  const line = (houseId: string, id?: string): BillLine & { house: House } => ({
    uuid: newLineKey(),
    id,
    house: { id: houseId },
  })
  const lines = reactive([line('1'), line('1', 'saved'), line('2'), line('3'), line('3')])
  const list = mount(LineGroups<BillLine & { house: House }>, {
    props: { lines: [...lines], houseOf: ({ house }) => house },
    global: { components: screenTags },
  })
  const isOpen = () => list.findAll('[aria-expanded]').map((title) => title.attributes('aria-expanded'))
  await list.findAll('[aria-expanded]').at(-1)?.trigger('click')
  for (const edited of lines) markEdited(edited)
  await nextTick()
  expect(isOpen()).toEqual(['true', 'true', 'false'])

  // The saved line stays in the list until the next save. The second warehouse loses its only line.
  for (const gone of lines.slice(1, 4)) removeLine(lines, gone)
  await list.setProps({ lines: [...lines] })
  await list.setProps({ lines: liveLines(lines) })
  expect(isOpen()).toEqual(['true', 'false'])
  await list.setProps({ lines: [line('1'), line('3')] })
  expect(isOpen()).toEqual(['true', 'true'])
})

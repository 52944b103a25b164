import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick, reactive } from 'vue'
import { screenTags } from '@/ui/kit/screenTags'
import { markEdited, type BillLine, type House } from '../lines'
import LineGroups from './LineGroups.vue'

test('keeps a warehouse folded while its lines are edited, and unfolds it when other lines are passed in', async () => {
  const line = (id: string): BillLine & { house: House } => ({ uuid: id, id, house: { id } })
  const lines = reactive([line('1'), line('2')])
  const list = mount(LineGroups<BillLine & { house: House }>, {
    props: { lines, houseOf: ({ house }) => house },
    global: { components: screenTags },
  })
  const isOpen = () => list.findAll('[aria-expanded]').map((title) => title.attributes('aria-expanded'))
  await list.get('[aria-expanded]').trigger('click')
  for (const edited of lines) markEdited(edited)
  await nextTick()
  expect(isOpen()).toEqual(['false', 'true'])

  await list.setProps({ lines: [...lines] })
  expect(isOpen()).toEqual(['false', 'true'])
  await list.setProps({ lines: [line('1'), line('2')] })
  expect(isOpen()).toEqual(['true', 'true'])
})

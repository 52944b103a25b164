import { shallowMount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { screenTags } from '@/ui/kit/screenTags'
import PopupFrame from '@/ui/popups/PopupFrame.vue'
import LineSearch from './LineSearch.vue'
import { startSearch, type TickAction } from './search'

const setDate: TickAction<object> = { text: '批量设置', run: () => {} }

it.each([
  [{ canDelete: true }, '保存 删除'],
  [{ canDelete: false }, '保存'],
  [{ canDelete: false, ticked: ['删除' as const, setDate] }, '保存 批量设置'],
])('offers to delete ticked lines only to users who may delete lines: %o', (options, offered) => {
  const props = { ...options, cell: { rows: [] }, search: startSearch([]) }
  const page = shallowMount(LineSearch, { props, global: { components: screenTags } })
  const buttons = page.getComponent(PopupFrame).props('buttons')
  expect(buttons?.map(({ text }) => text).join(' ')).toBe(offered)
})

import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { write } from '@/core/state/storage'
import { store } from '@/core/state/store'
import TodoManageModule from './TodoManageModule.vue'

it.each([
  ['a first start', 'server', undefined, 1],
  ['a first start on a cloud server', 'server/vovad', undefined, 0],
  ['a cloud server that had to-dos last time', 'server/vovad', ['库存管理', '审批中待办'], 2],
])('reserves the right number of tiles on %s', (_, netAddressX, last, count) => {
  localStorage.clear()
  if (last) write('todoGroups', last)
  store.SETSTATE({ netAddressX })
  const wrapper = mount(TodoManageModule, {
    props: { todoManageData: [], isAwaited: true },
    global: { stubs: { TodoBillPop: true } },
  })
  expect(wrapper.findAll('.groups > .free')).toHaveLength(count)
})

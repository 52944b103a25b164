import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SearchHead from './SearchHead.vue'
import StateTag from './StateTag.vue'

test('reports typed text, and does not report that initSearch has emptied it', async () => {
  const head = mount(SearchHead)
  await head.get('input').setValue('flour')
  await head.setProps({ initSearch: true })
  expect(head.get('input').element.value).toBe('')
  expect(head.emitted('update:searchKey')).toEqual([['flour']])
})

test('a change that the parent refuses stays in the field and is not reported', async () => {
  let allowed = false
  const head = mount(SearchHead, { props: { beforeChange: () => allowed } })
  await head.get('input').setValue('flour')
  expect(head.emitted('update:searchKey')).toBeUndefined()
  expect(head.get('input').element.value).toBe('flour')

  allowed = true
  await head.get('input').setValue('salt')
  expect(head.emitted('update:searchKey')).toEqual([['salt']])
})

test.each([
  [undefined, 0],
  ['hide', 0],
  [false, 1],
  [true, 1],
])('selectActive %j shows %i icons', (selectActive, count) => {
  expect(mount(SearchHead, { props: { selectActive } }).findAll('[aria-label=全选]')).toHaveLength(count)
})

test.each([
  [{ billState: 0, reCheckState: 1 }, '未审核', 'danger'],
  [{ billState: 1, reCheckState: 0 }, '已审核', 'success'],
  [{ billState: 1, reCheckState: 1 }, '已复审', 'success'],
])('the tag of %j reads %s', (states, text, colour) => {
  const tag = mount(StateTag, { props: states })
  expect(tag.text()).toBe(text)
  expect(tag.get('.van-tag').classes()).toContain(`van-tag--${colour}`)
})

test('an unknown state shows no tag', () => {
  expect(mount(StateTag, { props: { billState: 2 } }).text()).toBe('')
})

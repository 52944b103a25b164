import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import PictureTile from './PictureTile.vue'

it.each([
  ['盘点单', '盘点单'],
  ['入库管理', '入库|管理'],
  ['审批中待办', '审批中|待办'],
  ['中心内调拨单', '中心内|调拨单'],
  ['门店订货分派', '门店订货|分派'],
])('breaks %s between words', (label, words) => {
  const { childNodes } = mount(PictureTile, { props: { label } }).get('.label').element
  const texts = [...childNodes].map(({ textContent }) => textContent).filter(Boolean)
  expect(texts.join('|')).toBe(words)
})

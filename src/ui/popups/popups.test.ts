import { flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick, ref, watch } from 'vue'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { datePicker, pickDate } from './choices'
import { closePopup, openPopup, openPopups, untilOver } from './popups'

it.each([
  ['is answered', () => openPopups[0]?.answer('')],
  ['is declined', () => openPopups[0] && closePopup(openPopups[0])],
  ['closes with its screen', () => router.push('/next')],
])('ends what a popup watches when it %s', async (_how, end) => {
  store.loginer.loginFlag = 'token'
  router.addRoute({ path: '/next', component: { render: () => null } })
  const source = ref(0)
  let seen = 0
  untilOver(() => {
    watch(source, () => seen++)
    return openPopup(class {} as new () => { $props: object }, {})
  }).catch(() => undefined)

  source.value++
  await nextTick()
  await end()
  await flushPromises()
  source.value++
  await nextTick()
  expect(seen).toBe(1)
  openPopups.length = 0
})

it('starts the date picker today if the field has no valid date', () => {
  void pickDate({ start: 'soon' })
  expect(datePicker.currentDate.getTime()).toBeGreaterThan(0)
  datePicker.shown = false
})

import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { router } from '@/core/router'
import { hasShowComponet, pushHistoryArr, resetHistoryArr } from '@/core/state/popupStack'
import { store } from '@/core/state/store'
import { $qyNative } from './bridge'
import { $qyEventBus } from './eventBus'
import { listenPushEvents, openHeldNotification, registrationID } from './push'
import { shell, type PushService } from './shell'

const setBadge = vi.fn()
const registrationId = vi.fn(async () => '')

beforeAll(async () => {
  const start = () => {
    throw new Error('started already')
  }
  shell.push = { start, setBadge, registrationId } as Partial<PushService> as PushService
  // Empty screens are enough for these tests.
  for (const { name, path } of router.getRoutes())
    if (name) router.addRoute({ name, path, component: { render: () => null } })
  store.loginer.loginFlag = 'token'
  listenPushEvents()
})
beforeEach(() => {
  resetHistoryArr()
  store.auth.billAuth = { shopStockInBill: {} }
})

it('counts unread notifications on the app icon', () => {
  $qyNative.jpushSetBadge(5)
  for (const event of ['receiveNotification', 'receiveMessage', 'receiveNotification'])
    document.dispatchEvent(new Event(`jpush.${event}`))
  expect(setBadge).toHaveBeenLastCalledWith(8)
})

it('asks for the registration id until there is one', async () => {
  vi.useFakeTimers()
  registrationId.mockImplementationOnce(() => {
    throw new Error('not ready')
  })
  document.dispatchEvent(new Event('deviceready'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(registrationId).toHaveBeenCalledTimes(2)
  registrationId.mockResolvedValue('r1')
  await vi.advanceTimersByTimeAsync(5000)
  expect(registrationId).toHaveBeenCalledTimes(3)
  expect(registrationID).toBe('r1')
  vi.useRealTimers()
})

it.each([
  ['/main/home', { billType: 'stockInBill', billId: '7' }, '/stockInBillDetails?orderId=7'],
  ['/login', { billType: 'other' }, '/login'],
  ['/stockInBill', {}, '/main/home'],
])('goes from %s with %o to %s', async (from, extras, to) => {
  await router.replace(from)
  pushHistoryArr({ close: vi.fn() })
  $qyNative.fireOpenNotification(extras)
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(to))
  expect(hasShowComponet()).toBe(from === to)
})

it('makes the home screen load its to-dos again', async () => {
  const refresh = vi.fn()
  $qyEventBus.on('refreshTodoTypes', refresh)
  await router.replace('/main/home')
  $qyNative.fireOpenNotification({})
  expect(refresh).toHaveBeenCalledOnce()
})

it('opens a bill that was tapped on the sign-in screen after the sign-in', async () => {
  await router.replace('/login')
  const open = (extras: object) => $qyNative.fireOpenNotification(extras)
  open({ billType: 'stockInBill', billId: '7' })
  open({ billType: 'stockInBill', billId: '8' })
  expect(router.currentRoute.value.path).toBe('/login')
  await router.replace('/main/home')
  openHeldNotification()
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/stockInBillDetails?orderId=8'))
})

it('opens no bill for a user without rights to that kind', async () => {
  store.auth.billAuth = {}
  await router.replace('/stockInBill')
  $qyNative.fireOpenNotification({ billType: 'stockInBill', billId: '7' })
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/main/home'))
})

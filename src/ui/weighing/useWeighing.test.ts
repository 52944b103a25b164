import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import { useWeighing } from './useWeighing'

const stable = (weight: number, tare = false) =>
  ({ type: 'stable', instructStr: '', weight, zero: false, tare }) as const

let time = 0

beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  store.$reset()
  store.SETSTATE({ sysPointSize: 2 })
  vi.spyOn($qyToast, 'fail').mockResolvedValue()
})

it('shows the net weight as read and the gross weight rounded', () => {
  const { read, shown, circleRate } = useWeighing()
  read({ type: 'OKTare', instructStr: '', weight: 0.2 })
  read(stable(12.345, true))
  expect(shown.value).toEqual({ suttle: 12.345, tare: 0.2, rough: 12.55 })
  expect(circleRate.value).toBe(21)
  read({ type: 'OK' })
  expect(shown.value).toEqual({ suttle: 12.345, tare: 0, rough: 12.35 })
  read(stable(75))
  expect(circleRate.value).toBe(100)
})

it('adds the locked reading, not the live one', () => {
  const { read, toggleLock, add, shown, weighList, locked } = useWeighing()
  read(stable(5.004))
  toggleLock()
  read(stable(7))
  expect(shown.value.suttle).toBe(5)
  add()
  expect(weighList.value).toEqual([{ suttle: 5, tare: 0, rough: 5 }])
  expect(locked.value).toBeUndefined()
})

it('saves what is shown when nothing was added', () => {
  const { read, toggleLock, finish } = useWeighing()
  read(stable(2.5))
  toggleLock()
  read(stable(9))
  expect(finish()).toBe(2.5)
})

it('saves the sum without the noise of binary fractions', () => {
  const { read, add, finish } = useWeighing()
  for (const weight of [0.1, 0.2]) {
    read(stable(weight))
    time += 1000
    add()
  }
  expect(finish()).toBe(0.3)
})

it('adds a weighing once if a wet finger taps twice, but the same weight again later', () => {
  const { read, add, finish } = useWeighing()
  read(stable(2.5))
  add()
  time += 600
  add()
  expect(finish()).toBe(2.5)
  time += 1000
  add()
  expect(finish()).toBe(5)
})

it('reports no failure for the second tap on a locked weight whose goods are off the scale', () => {
  const { read, toggleLock, add, weighList } = useWeighing()
  read(stable(2.5))
  toggleLock()
  read(stable(0))
  add()
  add()
  expect(weighList.value).toHaveLength(1)
  expect($qyToast.fail).not.toHaveBeenCalled()
})

it('refuses an empty scale', () => {
  const { read, toggleLock, add, finish, weighList } = useWeighing()
  read(stable(-0.6))
  toggleLock()
  add()
  expect(finish()).toBeUndefined()
  // Rounds to 0.
  read(stable(0.004))
  expect(finish()).toBeUndefined()
  expect(vi.mocked($qyToast.fail).mock.calls.flat()).toEqual([
    '无法锁定!',
    '无法添加!',
    '称重重量不能为0!',
    '称重重量不能为0!',
  ])
  expect(weighList.value).toEqual([])
})

import { computed, reactive, ref } from 'vue'
import { toFixedParseNumber } from '@/core/pure/numbers'
import type { WeightInfo } from '@/core/pure/scaleProtocol'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'

/** The net weight, tare and gross weight of one weighing in kilograms. */
export interface Weighing {
  suttle: number
  tare: number
  rough: number
}

const FULL_DIAL = 60
/** Milliseconds between the two taps of a wet finger, at most. Nobody puts other goods on the scale so quickly. */
const TWICE = 700

const rounded = (weight: number): number => toFixedParseNumber(weight, store.sysPointSize)

/** The live reading, the locked reading, and the list of weighings that add up to the amount of a line. */
export function useWeighing() {
  const live = reactive({ weight: 0, tareWeight: 0, tareFlag: false })
  const locked = ref<Weighing>()
  const weighList = ref<Weighing[]>([])
  let addedAt = -TWICE

  /** The weight on the screen: the locked reading, or else the live one as the scale sent it. `add` rounds it. */
  const shown = computed<Weighing>(
    () =>
      locked.value ?? {
        suttle: live.weight,
        tare: live.tareWeight,
        rough: rounded(live.tareWeight + live.weight),
      },
  )
  /** The filled part of the dial in percent. */
  const circleRate = computed(() => Math.min(100, Math.round((shown.value.suttle / FULL_DIAL) * 100)))

  const roundedReading = (): Weighing => ({
    suttle: rounded(shown.value.suttle),
    tare: rounded(shown.value.tare),
    rough: rounded(shown.value.rough),
  })

  function read(reading: WeightInfo): void {
    switch (reading.type) {
      case 'stable':
        live.weight = reading.weight
        live.tareFlag = reading.tare
        break
      case 'OkStable':
        live.weight = reading.weight
        live.tareFlag = reading.tare
        live.tareWeight = 0
        break
      case 'unstable':
        live.weight = reading.weight
        break
      case 'tare':
      case 'OKTare':
        live.tareWeight = reading.weight
        break
      case 'OK':
        live.tareWeight = 0
    }
  }

  function loseScale(): void {
    Object.assign(live, { weight: 0, tareWeight: 0, tareFlag: false })
  }

  function reset(): void {
    loseScale()
    locked.value = undefined
    weighList.value = []
  }

  function toggleLock(): void {
    if (locked.value) locked.value = undefined
    else if (live.weight > 0) locked.value = roundedReading()
    else void $qyToast.fail('无法锁定!')
  }

  function add(): void {
    const now = performance.now()
    if (now - addedAt < TWICE) return
    const reading = roundedReading()
    if (reading.suttle <= 0) return void $qyToast.fail('无法添加!')
    addedAt = now
    weighList.value.push(reading)
    locked.value = undefined
  }

  /** Returns the total net weight, or undefined if it is 0. If the list is empty, the shown reading counts. */
  function finish(): number | undefined {
    const weighings = weighList.value.length ? weighList.value : [roundedReading()]
    const total = toFixedParseNumber(
      weighings.reduce((sum, { suttle }) => sum + suttle, 0),
      4,
    )
    if (total <= 0) return void $qyToast.fail('称重重量不能为0!')
    weighList.value = weighings
    return total
  }

  return { live, locked, weighList, shown, circleRate, read, loseScale, reset, toggleLock, add, finish }
}

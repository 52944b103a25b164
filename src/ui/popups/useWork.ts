import { inject, onMounted, type InjectionKey } from 'vue'
import { deepCopy, isSame } from '@/core/pure/records'
import type { OpenPopup } from './popups'

/** The popup around a page. Pages without one, as in the gallery, have none. */
export const popupKey: InjectionKey<OpenPopup> = Symbol('popup')

/**
 * For a page with work of its own that would be lost with it, such as ticks, typed figures or photos: the way back asks
 * once `work` has changed. Call what this gives after something has arrived that the user hasn't done himself.
 *
 *   const begin = useWork(() => scores.value)
 */
export function useWork(work: () => unknown): () => void {
  const popup = inject(popupKey, undefined)
  let before: unknown
  const begin = () => void (before = deepCopy(work()))
  // Drawing the fields may complete their values, so the comparison starts after that.
  onMounted(begin)
  if (popup) {
    const { asks } = popup
    popup.asks = () => asks() || !isSame(before, work())
  }
  return begin
}

/** Replaces what the back arrow and the back key do on a popup's page. */
export function useWayBack(goBack: () => unknown): void {
  const popup = inject(popupKey, undefined)
  if (popup) popup.goBack = goBack
}

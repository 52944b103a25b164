import { inject, onMounted, type InjectionKey } from 'vue'
import { deepCopy, isSame } from '@/core/pure/records'
import { showConfirm } from '@/ui/messages'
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

/**
 * Returns a question for choices that replace the work on a popup's page, such as a filter that lists other lines.
 * It is only asked if there is work, and fails if the user declines.
 */
export function useReplaceQuestion(message: string): () => Promise<void> {
  const popup = inject(popupKey, undefined)
  return async () => {
    if (popup?.asks()) await showConfirm({ message })
  }
}

/** Replaces what the back arrow and the back key do on a popup's page. */
export function useWayBack(goBack: () => unknown): void {
  const popup = inject(popupKey, undefined)
  if (popup) popup.goBack = goBack
}

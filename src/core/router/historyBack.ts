import type { ObjectDirective } from 'vue'
import { pushHistoryArr, removePopup, type PopupEntry } from '../state/popupStack'

export interface HistoryBack {
  shown: boolean
  close: () => void
}

const entries = new WeakMap<Element, PopupEntry>()

function update(element: Element, { shown, close }: HistoryBack): void {
  const known = entries.get(element)
  if (shown && !known) {
    const entry = { close }
    entries.set(element, entry)
    pushHistoryArr(entry)
  } else if (!shown && known) {
    forget(element)
  }
}

function forget(element: Element): void {
  const entry = entries.get(element)
  if (entry) removePopup(entry)
  entries.delete(element)
}

/** `v-qy-history-back="{ shown, close }"`: the back key closes a plain element as it does a popup. */
export const qyHistoryBack: ObjectDirective<Element, HistoryBack> = {
  mounted: (element, { value }) => update(element, value),
  updated: (element, { value }) => update(element, value),
  beforeUnmount: forget,
}

import type { Directive } from 'vue'
import { getHistoryArr, pushHistoryArr, removePopup, type PopupEntry } from '../state/popupStack'

export interface HistoryBack {
  shown: boolean
  close: PopupEntry['close']
}

const entries = new WeakMap<Element, PopupEntry>()

function update(element: Element, { shown, close }: HistoryBack): void {
  const entry = entries.get(element) ?? { close }
  entries.set(element, entry)
  entry.close = close
  if (!shown) removePopup(entry)
  else if (!getHistoryArr().includes(entry)) pushHistoryArr(entry)
}

/** `v-qy-history-back="{ shown, close }"`: lets the back key close a plain element like a popup. */
export const qyHistoryBack: Directive<Element, HistoryBack> = {
  mounted: (element, { value }) => update(element, value),
  updated: (element, { value }) => update(element, value),
  beforeUnmount: (element, { value }) => update(element, { ...value, shown: false }),
}

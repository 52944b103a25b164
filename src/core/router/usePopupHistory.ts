import { onScopeDispose, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { pushHistoryArr, removePopup, type PopupEntry } from '../state/popupStack'

type Close = (to?: RouteLocationNormalized, from?: RouteLocationNormalized) => void

/**
 * Lets the back key close a popup while it is shown. Without a closing function the given ref itself
 * is turned off. The popup is forgotten when it closes or when its owner is gone.
 */
export function usePopupHistory(shown: Ref<boolean>): void
export function usePopupHistory(shown: MaybeRefOrGetter<boolean>, close: Close): void
export function usePopupHistory(shown: MaybeRefOrGetter<boolean>, close?: Close): void {
  const entry: PopupEntry = { close: close ?? (() => ((shown as Ref<boolean>).value = false)) }

  watch(
    () => toValue(shown),
    (isShown) => {
      removePopup(entry)
      if (isShown) pushHistoryArr(entry)
    },
    { immediate: true },
  )
  onScopeDispose(() => removePopup(entry))
}

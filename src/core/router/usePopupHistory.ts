import { onScopeDispose, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { pushHistoryArr, removePopup, type PopupEntry } from '../state/popupStack'

type Close = (to?: RouteLocationNormalized, from?: RouteLocationNormalized) => void

/**
 * Lets the back key close a popup while it is shown, with `close` or by setting the ref to false. The entry
 * is removed when the popup closes or its owner is unmounted.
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

import type { RouteLocationNormalized } from 'vue-router'

export interface PopupEntry {
  close(to?: RouteLocationNormalized, from?: RouteLocationNormalized): void
  /** Set for dialogs, which belong to no screen: they stay open when the screen changes. */
  outlivesScreen?: boolean
}

/** Open popups in the order of opening; the back key closes the last one first. */
let entries: PopupEntry[] = []

export const getHistoryArr = (): readonly PopupEntry[] => entries

export const hasShowComponet = (): boolean => entries.length > 0

export function pushHistoryArr(...added: PopupEntry[]): void {
  entries.push(...added)
}

export function spliceHistoryArr(index: number, count = 1): void {
  entries.splice(index, count)
}

export function removePopup(entry: PopupEntry): void {
  const index = entries.indexOf(entry)
  if (index >= 0) spliceHistoryArr(index)
}

/** Removes the screen's popups from the list and returns them. */
export function resetHistoryArr(): PopupEntry[] {
  const ofScreen = entries.filter((entry) => !entry.outlivesScreen)
  entries = entries.filter((entry) => entry.outlivesScreen)
  return ofScreen
}

/**
 * Asks the last popup to close. The popup removes its own entry once it is closed, since it may ask the user
 * first or refuse.
 */
export function hideComponet(to: RouteLocationNormalized, from: RouteLocationNormalized): void {
  const last = entries.at(-1)
  last?.close(to, from)
}

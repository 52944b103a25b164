import type { RouteLocationNormalized } from 'vue-router'

export interface PopupEntry {
  close(to?: RouteLocationNormalized, from?: RouteLocationNormalized): void
  /** A dialog belongs to no screen: it stays listed when the screen changes under it. */
  outlivesScreen?: boolean
}

/** What is open over the screen, in the order of opening: the back key closes the last one first. */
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

/** Forgets what belongs to the screen, and gives it. */
export function resetHistoryArr(): PopupEntry[] {
  const ofScreen = entries.filter((entry) => !entry.outlivesScreen)
  entries = entries.filter((entry) => entry.outlivesScreen)
  return ofScreen
}

/** Has the popup that was opened last closed. It stays listed until it is: it may ask first, or have to stay. */
export function hideComponet(to: RouteLocationNormalized, from: RouteLocationNormalized): void {
  const last = entries.at(-1)
  last?.close(to, from)
}

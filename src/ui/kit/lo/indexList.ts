import type { InjectionKey } from 'vue'

/** Registers a group with its list, and returns the function that removes it. */
export const joinIndexList: InjectionKey<(index: string) => () => void> = Symbol('index-list')

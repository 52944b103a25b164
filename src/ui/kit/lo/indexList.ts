import type { InjectionKey } from 'vue'

/** Lets a group join its list; gives the function with which it leaves. */
export const joinIndexList: InjectionKey<(index: string) => () => void> = Symbol('index-list')

import type { Component } from 'vue'

type Load = () => Promise<{ default: Component }>

/** Screens by route name, each loaded on first use. */
const screens: Record<string, Load> = {
  login: () => import('@/home/SignIn.vue'),
}

export const screenOf = (name: string): Load => screens[name] ?? (() => import('@/home/NotBuilt.vue'))

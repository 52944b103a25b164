import type { Component } from 'vue'

type Load = () => Promise<{ default: Component }>

/** Screens by route name, each loaded on first use. */
const screens: Record<string, Load> = {
  login: () => import('@/home/SignIn.vue'),
  main: () => import('@/home/MainPage.vue'),
  home: () => import('@/home/Home.vue'),
  report: () => import('@/home/Report.vue'),
  itemSearch4cld: () => import('@/home/Item4cld.vue'),
  changePassWord: () => import('@/home/ChangePassWord.vue'),
  systemSetting: () => import('@/home/SystemSetting.vue'),
}

export const screenOf = (name: string): Load => screens[name] ?? (() => import('@/home/NotBuilt.vue'))

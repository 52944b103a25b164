import type { Component } from 'vue'

export type Load = () => Promise<{ default: Component }>

/** The screens of the bill families, found by the names of their files. */
const billFiles = import.meta.glob<{ default: Component }>('../../bills/*/{List,Create,Details,*Screen}.vue')

/**
 * A bill family's screen. Screens that keep their state are found by the names of their components: those of their
 * routes. The app doesn't start without one, as the linter says before.
 */
export function billScreen(folder: string, file: string, route: string): Load {
  const load = billFiles[`../../bills/${folder}/${file}.vue`]
  if (!load) throw new Error(`The route "${route}" needs the screen src/bills/${folder}/${file}.vue`)
  return async () => {
    const { default: screen } = await load()
    return { default: Object.assign(screen, { name: route }) }
  }
}

/** One screen serves all reports. */
export const reportScreen: Load = () => import('@/reports/ReportScreen.vue')

/** The other screens by route name, each loaded on first use. */
export const screens = {
  login: () => import('@/home/SignIn.vue'),
  main: () => import('@/home/MainPage.vue'),
  home: () => import('@/home/Home.vue'),
  report: () => import('@/home/Report.vue'),
  itemSearch4cld: () => import('@/home/Item4cld.vue'),
  changePassWord: () => import('@/home/ChangePassWord.vue'),
  systemSetting: () => import('@/home/SystemSetting.vue'),
  textPage: () => import('@/reports/TableDemo.vue'),
} satisfies Record<string, Load>

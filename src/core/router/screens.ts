import type { Component } from 'vue'

export type Load = () => Promise<{ default: Component }>

/** The screens of the bill families: components of their own, and those that "screens.ts" of a family defines. */
const components = import.meta.glob<Component>('../../bills/*/{List,Create,Details,*Screen}.vue', {
  import: 'default',
})
const definitions = import.meta.glob<Partial<Record<string, Component>>>('../../bills/*/screens.ts')

/**
 * A bill family's screen by its name, such as "Details". Screens that keep their state are found by the names of their
 * components: those of their routes.
 */
export const billScreen =
  (folder: string, name: string, route: string): Load =>
  async () => {
    const path = `../../bills/${folder}`
    const screen =
      (await components[`${path}/${name}.vue`]?.()) ?? (await definitions[`${path}/screens.ts`]?.())?.[name]
    if (!screen) throw new Error(`The route "${route}" needs the screen "${name}" in src/bills/${folder}/`)
    return { default: Object.assign(screen, { name: route }) }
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

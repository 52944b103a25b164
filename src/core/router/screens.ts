import type { Component } from 'vue'

export type Load = () => Promise<{ default: Component }>

/** Screens of the bill families: single components, and those defined in a family's "screens.ts". */
const components = import.meta.glob<Component>('../../bills/*/{List,Create,Details,*Screen}.vue', {
  import: 'default',
})
const definitions = import.meta.glob<Partial<Record<string, Component>>>('../../bills/*/screens.ts')

/**
 * Loads a bill family's screen by its name, such as "Details". The component gets the route's name, because
 * Vue finds kept-alive screens by component name.
 */
export const familyScreen =
  (folder: string, name: string, route: string): Load =>
  async () => {
    const path = `../../bills/${folder}`
    const screen =
      (await components[`${path}/${name}.vue`]?.()) ?? (await definitions[`${path}/screens.ts`]?.())?.[name]
    if (!screen) throw new Error(`The route "${route}" needs the screen "${name}" in src/bills/${folder}/`)
    return { default: Object.assign(screen, { name: route }) }
  }

export const reportScreen: Load = () => import('@/reports/ReportScreen.vue')

/** Other screens by route name, each loaded on first use. */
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

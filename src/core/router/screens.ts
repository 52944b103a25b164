import type { Component } from 'vue'
import { billFamilies, type BillFamily } from '../pure/billFamilies'

type Load = () => Promise<{ default: Component }>

/** One screen serves all reports. */
export const reportRoutes = [
  'reportKc010',
  'reportKc011',
  'reportDp090',
  'reportCb070',
  'reportDp080',
  'reportDqjcb4cld',
  'reportFjtjb4cld',
  'reportMdgl010',
  'reportMdgl011',
  'reportMdgl012',
]

/** The screens of the bill families, found by the names of their files. */
const billFiles = import.meta.glob<{ default: Component }>('../../bills/*/{List,Create,Details,*Screen}.vue')

/** Screens that keep their state are found by the names of their components: those of their routes. */
const named = (route: string, load?: Load) =>
  load &&
  (async () => {
    const { default: screen } = await load()
    return { default: Object.assign(screen, { name: route }) }
  })

const billScreens = Object.values<BillFamily>(billFamilies).flatMap(
  ({ list, create = '', details, screens = {} }) =>
    Object.entries({ List: list, Create: create, Details: details, ...screens }).map(([file, route]) => [
      route,
      named(route, billFiles[`../../bills/${list}/${file}.vue`]),
    ]),
)

/** Screens by route name, each loaded on first use. */
const screens: Partial<Record<string, Load>> = {
  login: () => import('@/home/SignIn.vue'),
  main: () => import('@/home/MainPage.vue'),
  home: () => import('@/home/Home.vue'),
  report: () => import('@/home/Report.vue'),
  itemSearch4cld: () => import('@/home/Item4cld.vue'),
  changePassWord: () => import('@/home/ChangePassWord.vue'),
  systemSetting: () => import('@/home/SystemSetting.vue'),

  ...Object.fromEntries(reportRoutes.map((name) => [name, () => import('@/reports/ReportScreen.vue')])),
  textPage: () => import('@/reports/TableDemo.vue'),

  ...Object.fromEntries(billScreens),
}

/** The app doesn't start with a route that has no screen, so that its maker is the first to see it. */
export function screenOf(name: string): Load {
  const screen = screens[name]
  if (!screen) {
    throw new Error(`The route "${name}" has no screen: bills have theirs in the folder of their family.`)
  }
  return screen
}

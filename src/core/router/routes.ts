import type { RouteRecordRaw } from 'vue-router'
import { billFamilies, type BillFamily } from '../pure/billFamilies'
import { reportCatalogue } from '../pure/reportCatalogue'
import { familyScreen, reportScreen, screens, type Load } from './screens'

declare module 'vue-router' {
  interface RouteMeta {
    /** The screen may hold long, unsaved work, so it survives an expired sign-in. */
    holdsWork?: boolean
    /** The screen keeps its state while the user is on other screens. */
    keepAlive?: boolean
    /** The tab's position in the tab bar. */
    tabIndex?: number
  }
}

const route = (name: string, component: Load, meta: RouteRecordRaw['meta'] = {}): RouteRecordRaw => ({
  path: `/${name}`,
  name,
  component,
  meta,
})

const screen = (name: keyof typeof screens, meta?: RouteRecordRaw['meta']) => route(name, screens[name], meta)

const billRoutes = Object.values<BillFamily>(billFamilies).flatMap(
  ({ list, create, details, screens = {} }) => [
    route(list, familyScreen(list, 'List', list), { keepAlive: true }),
    ...Object.entries({ ...(create && { Create: create }), Details: details, ...screens }).map(
      ([file, name]) => route(name, familyScreen(list, file, name), { holdsWork: true }),
    ),
  ],
)

export const routes: RouteRecordRaw[] = [
  ...reportCatalogue.map(({ path }) => route(path.slice(1), reportScreen)),
  { path: '/', redirect: '/login' },
  screen('login'),
  {
    path: '/main',
    component: screens.main,
    redirect: '/main/home',
    children: [
      { ...screen('home', { tabIndex: 0 }), path: 'home' },
      { ...screen('report', { tabIndex: 2 }), path: 'report' },
    ],
  },
  ...billRoutes,
  screen('itemSearch4cld'),
  screen('changePassWord'),
  screen('systemSetting'),
  screen('textPage'),
  { path: '/:unknown(.*)*', redirect: '/main/home' },
]

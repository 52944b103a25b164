import type { RouteRecordRaw } from 'vue-router'
import { billFamilies, type BillFamily } from '../pure/billFamilies'
import { reportRoutes, screenOf } from './screens'

declare module 'vue-router' {
  interface RouteMeta {
    /** The user may have worked on the screen for long: it outlasts an expired sign-in. */
    holdsWork?: boolean
    /** The screen keeps its state while the user works elsewhere. */
    keepAlive?: boolean
    /** The tab's place in the main frame's tab bar. */
    tabIndex?: number
  }
}

const screen = (name: string, meta: RouteRecordRaw['meta'] = {}): RouteRecordRaw => ({
  path: `/${name}`,
  name,
  component: screenOf(name),
  meta,
})

const billRoutes = Object.values<BillFamily>(billFamilies).flatMap(
  ({ list, create, details, screens = {} }) => [
    screen(list, { keepAlive: true }),
    ...[...(create ? [create] : []), details, ...Object.values(screens)].map((name) =>
      screen(name, { holdsWork: true }),
    ),
  ],
)

export const routes: RouteRecordRaw[] = [
  ...reportRoutes.map((name) => screen(name)),
  { path: '/', redirect: '/login' },
  screen('login'),
  {
    path: '/main',
    component: screenOf('main'),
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

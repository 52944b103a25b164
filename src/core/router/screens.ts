import type { Component } from 'vue'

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

/** Screens by route name, each loaded on first use. */
const screens: Record<string, Load> = {
  login: () => import('@/home/SignIn.vue'),
  main: () => import('@/home/MainPage.vue'),
  home: () => import('@/home/Home.vue'),
  report: () => import('@/home/Report.vue'),
  itemSearch4cld: () => import('@/home/Item4cld.vue'),
  changePassWord: () => import('@/home/ChangePassWord.vue'),
  systemSetting: () => import('@/home/SystemSetting.vue'),

  ...Object.fromEntries(reportRoutes.map((name) => [name, () => import('@/reports/ReportScreen.vue')])),
  textPage: () => import('@/reports/TableDemo.vue'),

  stockInBill: () => import('@/bills/stockInBill/StockInList.vue'),
  createStockInBill: () => import('@/bills/stockInBill/StockInCreate.vue'),
  stockInBillDetails: () => import('@/bills/stockInBill/StockInDetails.vue'),

  stockInBill4cld: () => import('@/bills/stockInBill4cld/CentreInList.vue'),
  createStockInBill4cld: () => import('@/bills/stockInBill4cld/CentreInCreate.vue'),
  stockInBill4cldDetails: () => import('@/bills/stockInBill4cld/CentreInDetails.vue'),

  centerInside4cld: () => import('@/bills/centerInside4cld/TransferList.vue'),
  createCenterInside4cld: () => import('@/bills/centerInside4cld/TransferCreate.vue'),
  centerInside4cldDetails: () => import('@/bills/centerInside4cld/TransferDetails.vue'),
}

export const screenOf = (name: string): Load => screens[name] ?? (() => import('@/home/NotBuilt.vue'))

import type { Component } from 'vue'

type Load = () => Promise<{ default: Component }>

const reportScreen: Load = () => import('@/reports/ReportScreen.vue')

/** Screens by route name, each loaded on first use. */
const screens: Record<string, Load> = {
  login: () => import('@/home/SignIn.vue'),
  main: () => import('@/home/MainPage.vue'),
  home: () => import('@/home/Home.vue'),
  report: () => import('@/home/Report.vue'),
  itemSearch4cld: () => import('@/home/Item4cld.vue'),
  changePassWord: () => import('@/home/ChangePassWord.vue'),
  systemSetting: () => import('@/home/SystemSetting.vue'),

  reportKc010: reportScreen,
  reportKc011: reportScreen,
  reportDp090: reportScreen,
  reportCb070: reportScreen,
  reportDp080: reportScreen,
  reportDqjcb4cld: reportScreen,
  reportFjtjb4cld: reportScreen,
  reportMdgl010: reportScreen,
  reportMdgl011: reportScreen,
  reportMdgl012: reportScreen,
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

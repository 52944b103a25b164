import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'

export interface ReportRecord {
  /** For `j4` reports also the name of their data on the server. */
  id: string
  label: string
  icon: 'stock' | 'order' | 'usage'
  /** The route of the report's screen. */
  path: string
  /** The report is shown to users who hold this key in `reportFormAuth`. */
  auth: string
  /** For the list of reports to mark; no report is visible until the user's permissions are known. */
  visible: boolean
  /** The fields of a row that the search bar looks in. */
  searchColumsKey: string[]
  /** Columns with the decimals of amounts, of money, and columns that open pictures. */
  columnCount: string[]
  columnPrice?: string[]
  columnImage?: string[]
  /** The field of the answer that holds the rows; cloud reports have one for all. */
  responseKey?: string
  /** Widths on a screen 375 wide; the other columns have the table's own. */
  columnWidth?: Record<string, number>
}

const names = (text: string) => text.trim().split(/\s+/)

const storeOrderWidths = { sysBillCode: 200, unitValue: 60, billName: 75 }

const catalogue: Omit<ReportRecord, 'visible'>[] = [
  {
    id: 'kc010',
    label: '当前库存报表',
    icon: 'stock',
    path: '/reportKc010',
    auth: 'kc010',
    searchColumsKey: ['goodName'],
    columnCount: names('amount unCheckAmount totalAmount'),
    columnPrice: names('money price'),
    columnImage: ['lookPicture'],
    responseKey: 'mbStoreReportData',
  },
  {
    id: 'kc011',
    label: '进销存汇总表',
    icon: 'stock',
    path: '/reportKc011',
    auth: 'kc011',
    searchColumsKey: ['goodName'],
    columnCount: names(
      'qcAmount inAmount notCheckInAmount outAmount notCheckOutAmount jyAmount notCheckJyAmount',
    ),
    columnPrice: names('qcMoney inPrice inMoney outPrice outMoney jyMoney'),
    columnImage: ['lookPicture'],
    responseKey: 'mbStoreReportData',
  },
  {
    id: 'dp090',
    label: '中心库存价格查询表',
    icon: 'order',
    path: '/reportDp090',
    auth: 'dp090',
    searchColumsKey: ['goodsName'],
    columnCount: ['amount'],
    columnPrice: names('price taxPrice averagePrice averagePriceWithTax'),
    columnImage: ['lookPicture'],
    responseKey: 'mbStoreReportData',
  },
  {
    id: 'cb070',
    label: '仓库原料用量差异分析',
    icon: 'usage',
    path: '/reportCb070',
    auth: 'cb070',
    searchColumsKey: ['goodName'],
    columnCount: names(`
      lastTimeAmount inAmoutTotleAmount returnAmount removeInAmount removeOutAmount lastStockAmont
      realExpendAmount theoryExpendAmount expendAmountDifference offSetOutAmount reportedLossAmount
      otherInAmount otherOutAmount salesOutAmount salesRtnAmount lessAmount overageAmount theoryStockAmount
    `),
    // The number of days is shown like money.
    columnPrice: names(`
      lastTimeMoney inAmoutTotleMoney returnMoney removeInMoney removeOutMoney lastStockMoney
      realExpendMoney theoryExpendMoney expendMoneyDifference offSetOutMoney reportedLossMoney
      otherInMoney otherOutMoney salesOutMoney salesRtnMoney lessMoney overageMoney theoryStockMoney
      consumeDay
    `),
    columnImage: ['lookPicture'],
    responseKey: 'mbCostReportData',
  },
  {
    id: 'dp080',
    label: '门店订货报表',
    icon: 'order',
    path: '/reportDp080',
    auth: 'dp080',
    searchColumsKey: ['goodsName'],
    columnCount: ['busUnitAmount'],
    responseKey: 'dp080ReportData',
  },
  {
    id: 'mdgl010',
    label: '门店订货表',
    icon: 'order',
    path: '/reportMdgl010',
    auth: 'mdgl010',
    searchColumsKey: ['goodsName'],
    columnCount: ['busUnitAmount'],
    columnPrice: names('price moneyTax'),
    responseKey: 'dp080ReportData',
    columnWidth: storeOrderWidths,
  },
  {
    id: 'mdgl011',
    label: '门店到货表',
    icon: 'order',
    path: '/reportMdgl011',
    auth: 'mdgl011',
    searchColumsKey: ['goodsName'],
    columnCount: ['busUnitAmount'],
    columnPrice: names('price moneyTax'),
    responseKey: 'dp080ReportData',
    columnWidth: storeOrderWidths,
  },
  {
    id: 'mdgl012',
    label: '门店价格表',
    icon: 'order',
    path: '/reportMdgl012',
    auth: 'mdgl012',
    searchColumsKey: ['goodsName'],
    columnCount: ['busUnitAmount'],
    columnPrice: names('price moneyTax'),
    responseKey: 'mdgl012ReportData',
  },
  // The cloud reports show money with the decimals of amounts.
  {
    id: 'ZXKC_100010',
    label: '中心当前结存表',
    icon: 'stock',
    path: '/reportDqjcb4cld',
    auth: 'dqjcb4cld',
    searchColumsKey: names('shopName storeName itemName'),
    columnCount: names(`
      jCCurrentAmount aJCCurrentAmount jCLastAmount sumInNum sumOutNum checkProfitAmount
      checkLossesAmount noExamineCGinAmount noExamineQTinAmount noExamineWXoutAmount noExamineTPoutAmount
      noExamineQToutAmount canUserAmount jCCurrentMoney jCCurrentTaxMoney jCLastMoney jCLastTaxMoney
      sumInMoney sumInTaxMoney sumOutMoney sumOutTaxMoney checkProfitMoney checkProfitTaxMoney
      checkLossesMoney checkLossesTaxMoney
    `),
    columnWidth: { itemName: 200, mainUnit: 60 },
  },
  {
    id: 'LSPS_100070',
    label: '中心分拣统计表',
    icon: 'stock',
    path: '/reportFjtjb4cld',
    auth: 'fjtjb4cld',
    searchColumsKey: names('shopName storeName otherSideName instoreName itemName'),
    columnCount: names(`
      inBusPlanAmount outBusPlanAmount outBusAmount standardWeight sellIncludeTaxUnitPrice
      sellIncludeTaxMoney sellPrice sellMoney sellTaxMoney netWeight grossWeight skinWeight
    `),
    columnWidth: { itemName: 200, mainUnit: 60 },
  },
]

interface ReportOverride {
  id: string
  /** Tested against the address of the server in use. */
  address: RegExp
  report: (Partial<ReportRecord> & Pick<ReportRecord, 'id'>)[]
}

const nowhere = '(?!)'

/** What single servers show differently; the addresses are given to the build. */
const reportFormOverrides: ReportOverride[] = [
  {
    id: 'LARCH',
    address: new RegExp(import.meta.env.VITE_LARCH_ADDRESS || nowhere),
    report: [{ id: 'dp090', label: '采购中心库存价格查询表' }],
  },
]

/** The reports as the server in use shows them: a copy, so a screen may mark the visible ones. */
export function getreportFormModule(): ReportRecord[] {
  const overrides = reportFormOverrides.find(({ address }) => address.test(store.netAddressX))?.report
  return deepCopy(catalogue).map((record) => ({
    ...record,
    visible: false,
    ...overrides?.find(({ id }) => id === record.id),
  }))
}

export function getReportFormConfig(reportId: string): ReportRecord | undefined {
  return getreportFormModule().find(({ id }) => id === reportId)
}

interface ReportFacts {
  /** For `j4` reports, this is also the resource name in requests. */
  id: string
  label: string
  icon: 'stock' | 'order' | 'usage'
  /** The route of the report's screen. */
  path: string
  /** The key in `reportFormAuth` that permits the report. */
  auth: string
  /** The report's name among the permissions, if it differs from `label`. */
  authLabel?: string
  /** The row fields that the search bar searches. */
  searchColumsKey: readonly string[]
  /**
   * Columns shown with the decimals of amounts; then those with the decimals of money, and
   * those that open pictures.
   */
  columnCount: readonly string[]
  columnPrice?: readonly string[]
  columnImage?: readonly string[]
  /** The response field that holds the rows; cloud reports all use the same one. */
  responseKey?: string
  /** Column widths on a screen 375 wide; other columns use the table's default. */
  columnWidth?: Record<string, number>
}

const names = (text: string): readonly string[] => text.trim().split(/\s+/)

const storeOrderWidths = { sysBillCode: 200, unitValue: 60, billName: 75 }

const records = [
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
    authLabel: '采购中心库存价格查询表',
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
    // The number of days has the decimals of money.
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
    authLabel: '价格表',
    searchColumsKey: ['goodsName'],
    columnCount: ['busUnitAmount'],
    columnPrice: names('price moneyTax'),
    responseKey: 'mdgl012ReportData',
  },
  // Cloud reports show money with the decimals of amounts.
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
] as const satisfies readonly ReportFacts[]

export type ReportId = (typeof records)[number]['id']

export interface ReportRecord extends ReportFacts {
  id: ReportId
  /** The report list sets this; no report is visible until the user's permissions are loaded. */
  visible: boolean
}

/** Every report. The router, the permissions, the report tab and the report screens read this table. */
export const reportCatalogue: readonly Omit<ReportRecord, 'visible'>[] = records

export interface BillFamily {
  /** Route names; each is also the path behind "/". */
  list: string
  create?: string
  details: string
  title: string
  /** The query field of a bill's id on its details screen: "orderId" without it. */
  idField?: string
  /** Routes of further screens, by the names of their files, which end in "Screen". */
  screens?: Record<string, string>
}

/** Every bill family, known from the start: the router, the home tiles and the families themselves use it. */
export const billFamilies = {
  stockInBill: {
    list: 'stockInBill',
    create: 'createStockInBill',
    details: 'stockInBillDetails',
    title: '采购入库单',
  },
  shopOrder: {
    list: 'shopOrder',
    create: 'createShopOrder',
    details: 'shopOrderDetails',
    title: '门店订货单',
  },
  uniformDistributionOut: {
    list: 'uniformDistributionOut',
    create: 'createUniformDistributionOut',
    details: 'uniformDistributionOutDetails',
    title: '统配出库单',
  },
  uniformDistributionRtnBill: {
    list: 'uniformDistributionRtnBill',
    create: 'createUniformDistributionRtnBill',
    details: 'uniformDistributionRtnBillDetails',
    title: '统配退货单',
  },
  stockInBill4cld: {
    list: 'stockInBill4cld',
    create: 'createStockInBill4cld',
    details: 'stockInBill4cldDetails',
    title: '中心采购入库单',
  },
  centerInside4cld: {
    list: 'centerInside4cld',
    create: 'createCenterInside4cld',
    details: 'centerInside4cldDetails',
    title: '中心内调拨单',
  },
  checkBill: { list: 'checkBill', create: 'creatCheckBill', details: 'checkBillDetails', title: '盘点单' },
  unifyOrder: {
    list: 'unifyOrder',
    details: 'unifyOrderDetails',
    title: '统配入库单',
    idField: 'billId',
  },
  breakBill: { list: 'breakBill', create: 'createBreakBill', details: 'breakBillDetails', title: '报损单' },
  otherOut: { list: 'otherOut', create: 'createOtherOut', details: 'otherOutDetails', title: '其他出库单' },
  stockApply: {
    list: 'stockApply',
    create: 'createStockApply',
    details: 'stockApplyOrderDetails',
    title: '采购申请单',
  },
  stockApplyBill4cld: {
    list: 'stockApplyBill4cld',
    create: 'createStockApplyBill4cld',
    details: 'stockApplyBill4cldDetails',
    title: '中心采购申请单',
  },
  stockOrder: {
    list: 'stockOrder',
    create: 'createStockOrder',
    details: 'stockOrderDetails',
    title: '采购订货单',
  },
  shopReturnBill: {
    list: 'shopReturnBill',
    create: 'createShopReturnBill',
    details: 'shopReturnBillDetails',
    title: '采购退货单',
  },
  departmentReceive: {
    list: 'departmentReceive',
    create: 'createDepartmentReceive',
    details: 'departmentReceiveDetails',
    title: '部门领用单',
  },
  insideMoveBill: {
    list: 'insideMoveBill',
    create: 'createInsideMoveBill',
    details: 'insideMoveBillDetails',
    title: '内部调拨单',
  },
  moveOrder: {
    list: 'moveOrder',
    create: 'createMoveOrder',
    details: 'moveOrderDetails',
    title: '调拨申请单',
  },
  shopMoveOut: { list: 'shopMoveOut', details: 'shopMoveOutDetails', title: '调拨出库单' },
  shopMoveIn: { list: 'shopMoveIn', details: 'shopMoveInDetails', title: '调拨入库单' },
  sendOrder: { list: 'sendOrder', details: 'sendOrderDetails', title: '直送入库单' },
  sendReturnOrder: {
    list: 'sendReturnOrder',
    create: 'createSendReturnOrder',
    details: 'sendReturnOrderDetails',
    title: '直送退货单',
  },
  salesOut: { list: 'salesOut', create: 'createSalesOut', details: 'salesOutDetails', title: '外销出库单' },
  salesOutBill4cld: {
    list: 'salesOutBill4cld',
    create: 'createSalesOutBill4cld',
    details: 'salesOutBill4cldDetails',
    title: '中心外销出库单',
  },
  centerCheckBill4cld: {
    list: 'centerCheckBill4cld',
    create: 'createCenterCheckBill4cld',
    details: 'centerCheckBill4cldDetails',
    title: '中心盘点单',
  },
  centerCheckIn4cld: { list: 'centerCheckIn4cld', details: 'centerCheckIn4cldDetails', title: '中心盘盈单' },
  centerCheckOut4cld: {
    list: 'centerCheckOut4cld',
    details: 'centerCheckOut4cldDetails',
    title: '中心盘亏单',
  },
  distributionOutBill4cld: {
    list: 'distributionOutBill4cld',
    create: 'createDistributionOutBill4cld',
    details: 'distributionOutBill4cldDetails',
    title: '中心统配出库单',
  },
  dispatchBill4cld: {
    list: 'dispatchBill4cld',
    details: 'dispatchBill4cldDetails',
    title: '单据分派',
    screens: { GivenUpScreen: 'dispatchBill4cldGiveUpOrder' },
  },
  shopOrderSend: { list: 'shopOrderSend', details: 'shopOrderSendDetails', title: '门店订货分派' },
  stockApplySend: { list: 'stockApplySend', details: 'stockApplySendDetails', title: '采购申请分派' },
  directOrder: { list: 'directOrder', details: 'directOrderDetails', title: '直通入库单' },
  directOrderBill: { list: 'directOrderBill', details: 'directOrderBillDetails', title: '直送订货单' },
  shopStraightOrderBill: {
    list: 'shopStraightOrderBill',
    create: 'createShopStraightOrderBill',
    details: 'shopStraightOrderBillDetails',
    title: '直通订货单',
  },
  shopStraightRtnBill: {
    list: 'shopStraightRtnBill',
    create: 'createShopStraightRtnBill',
    details: 'shopStraightRtnBillDetails',
    title: '门店直通退货单',
  },
  carBill: { list: 'carBill', create: 'createCarBill', details: 'carBillDetails', title: '加工单' },
  foodReckonBill: {
    list: 'foodReckonBill',
    create: 'createFoodReckonBill',
    details: 'foodReckonBillDetails',
    title: '菜品预估单',
  },
  foodSamples: {
    list: 'foodSamples',
    create: 'createFoodSamples',
    details: 'foodSamplesDetails',
    title: '菜品留样',
  },
  stockOrderBill4cld: {
    list: 'stockOrderBill4cld',
    create: 'createStockOrderBill4cld',
    details: 'stockOrderBill4cldDetails',
    title: '中心采购订货单',
  },
  unifyReturnBill4cld: {
    list: 'unifyReturnBill4cld',
    details: 'unifyReturnBill4cldDetails',
    title: '中心统配返库单',
  },
  stockQuotation: {
    list: 'stockQuotation',
    create: 'createStockQuotation',
    details: 'stockQuotationDetails',
    title: '采购报价单',
  },
  stockPriceParity: {
    list: 'stockPriceParity',
    create: 'createStockPriceParity',
    details: 'stockPriceParityDetails',
    title: '采购比价单',
  },
} as const satisfies Record<string, BillFamily>

export type BillFamilyName = keyof typeof billFamilies

/*
 * Holds the fixed choice lists and the default parameters of the practice server. The lookup
 * routes serve several of the lists through `list`, while `approvalBusinessTypeId` decides which
 * bills pass the approval check. Ids link this data to other code: those in `orderPlans` are also
 * the keys under which the goods of each plan are stored.
 */
import { named } from './records'

/**
 * Rates are fractions, so 0.13 stands for 13 %, the same form that `quoteOf` expects.
 */
export const taxRates = [0, 0.01, 0.03, 0.06, 0.09, 0.13].map((tax) => ({ tax }))

/** Bills with the type "大宗采购" need an approval; all others can be audited at once. */
export const businessTypes = [named('b1', '日常'), named('b2', '补货'), named('b3', '大宗采购')]
/**
 * Has to stay equal to the id of "大宗采购" in `businessTypes`, because the approval check compares
 * ids, not names.
 */
export const approvalBusinessTypeId = 'b3'

export const refuseReasons = [
  named('f1', '数量有误'),
  named('f2', '价格偏高'),
  named('f3', '库存充足，暂不需要'),
]

export const sources = [named('28', '手工录入'), named('1', '订单生成')]

export const distributionClasses = [named('v1', '早班配送'), named('v2', '晚班配送')]

export const orderPlans = [named('o1', '每日蔬菜'), named('o2', '周一干货')]

/**
 * The keys are the `:type` segment of the request path.
 */
export const mealLists: Record<string, string[]> = {
  0: ['堂食', '外卖'],
  1: ['早餐', '午餐', '晚餐'],
  2: ['一号线', '二号线'],
}

/** The server's parameters; tests change single ones through the controls. */
export const systemParams = {
  customVersion: '',
  sysPointSize: 2,
  sysMoneyPointSize: 2,
  sysShowCode: 1,
  sysOpenAssistUnitAmount: true,
  sysAssistAmountDecimal: 2,
  sysAssistAmountRule: 0,
  sysAssistAmountMustFill: false,
  sysStockInChangeUnit: 1,
  sysStockInSameGoods: 0,
  sysShopInWorkDate: 0,
  sysInsideMoveBillCheckWay: 0,
  sysSupplierEvaluate: 0,
  sysStockInPriceIsZeroPrompt: 1,
  sysStockInShowReceiveState: 1,
}

/** Parameters of the cloud server's bill types. */
export const cloudBillParams = {
  unScanItemFlag: '0',
  sameGoodsFlag: '0',
  assistUnitSynchroFlag: '0',
  scanItemAddMethod: '0',
  defaultCurrentTime: '0',
  defaultCurrentDay: '0',
  unCheckDoWay: '0',
  showAllCheckType: '0',
  enableItemPack: '0',
  autoComputeAssistAmount: '0',
}

export const version = {
  jqzAndroidUrl: 'http://127.0.0.1/download/app.apk',
  jqzIOSUrl: 'http://127.0.0.1/download/ios',
  jqzVersion: '1.0.0',
  updateForceFlag: 0,
}

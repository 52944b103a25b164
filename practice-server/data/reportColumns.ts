/**
 * Turns compact text tables into the column lists of the reports, looked up by report id in
 * `reportColumns`. The parser `columns` runs once for each table when the module loads, and keeps
 * the order of the text. The codes are the link to `reportRows.ts`, whose rows use them as field
 * names, so a spelling such as `lastStockAmont` or `inAmoutTotleAmount` has to be the same in both
 * places. Two lists stand apart from the big record: one because two reports share it, the other
 * beside it because both show the same kind of order rows.
 */
interface Column {
  /**
   * The field of a row that fills this column. The pattern accepts only ASCII letters, digits and
   * underscores, so a code with a hyphen would be read from after the hyphen. At least one space
   * must separate the code and its marks from the name.
   */
  code: string
  /**
   * The heading that users see. It ends at the first white space, so a heading of two words would
   * lose the second. A line without a heading yields no column, because the pattern doesn't look
   * for one on the next line.
   */
  name: string
  /** The column is also in the plan "常用列". */
  common: boolean
  /**
   * Set by "+", which has to come after "!" if a column has both marks: `amount!+` is common and
   * summed, while `amount+!` doesn't match and the column would be missing without an error. Unit
   * prices have no "+", since a total of prices for different goods means nothing.
   */
  sum: boolean
}

/** Reads one column per line: code and name. "!" marks common columns, "+" columns with a sum. */
const columns = (text: string): Column[] =>
  [...text.matchAll(/(\w+)(!?)(\+?) +(\S+)/g)].map(([, code = '', common, sum, name = '']) => ({
    code,
    name,
    common: common === '!',
    sum: sum === '+',
  }))

/**
 * Both `mdgl010` and `mdgl011` refer to this one array, so a change made to it in place shows in
 * both reports. `price` is without tax but `moneyTax` includes it: 10 units at 5 with a tax rate
 * of 0.09 give 54.5, not 50.
 */
const orderColumns = columns(`
  goodsName!       商品名称
  shopName!        门店名称
  houseName        仓库名称
  workDate!        业务日期
  arriveDate       到货日期
  sysBillCode      单据编号
  billName!        单据名称
  goodsCode        商品编号
  unitName!        单位
  unitValue        换算率
  busUnitAmount!+  数量
  price!           单价
  moneyTax!+       金额
`)

/**
 * For `dp080`, whose rows come from the same function as those of the two reports above. It shows
 * the supplier, the delivery type and the assignment state instead of warehouse, bill and price,
 * so the quantity is the only column left to sum.
 */
const orderReportColumns = columns(`
  goodsName!       品项名称
  shopName!        门店
  workDate!        业务日期
  arriveDate       到货日期
  supplierName     供货商
  distributType    配送属性
  assignFlagValue  分派状态
  goodsCode        品项编号
  unitName!        单位
  busUnitAmount!+  订货数量
`)

/** The columns of all plans of a report, by report id. */
export const reportColumns: Record<string, Column[]> = {
  kc010: columns(`
    goodName!        品项名称
    shopName         机构名称
    houseName!       仓库名称
    positionCode     仓位编号
    goodBigType      品项大类
    goodSmallType    品项小类
    goodCode         品项编号
    spec             规格
    goodUnit!        单位
    batchCode        批次号
    amount!+         库存数量
    unCheckAmount+   未审核数量
    totalAmount!+    合计数量
    price!           单价
    money!+          金额
    lookPicture!     图片
  `),
  kc011: columns(`
    goodName!          品项名称
    shopName           机构名称
    houseName!         仓库名称
    goodBigType        品项大类
    goodSmallType      品项小类
    goodCode           品项编号
    spec               规格
    goodUnit!          单位
    qcAmount!+         期初数量
    qcMoney+           期初金额
    inAmount!+         入库数量
    inPrice            入库平均单价
    inMoney+           入库金额
    notCheckInAmount+  未审核入库数量
    outAmount!+        出库数量
    outPrice           出库平均单价
    outMoney+          出库金额
    notCheckOutAmount+ 未审核出库数量
    jyAmount!+         期末数量
    jyMoney!+          期末金额
    notCheckJyAmount+  未审核期末数量
    lookPicture        图片
  `),
  dp090: columns(`
    goodsName!           品项名称
    shopName!            门店名称
    houseName!           中心仓库
    goodsCode            品项编号
    spec                 规格
    unitName!            单位
    amount!+             库存数量
    price!               单价
    taxPrice!            含税单价
    averagePrice         平均单价
    averagePriceWithTax  含税平均单价
    lookPicture          图片
  `),
  cb070: columns(`
    goodName!               品项名称
    shopName                机构名称
    houseName!              仓库名称
    goodUnit!               单位
    lastTimeAmount!+        期初数量
    lastTimeMoney+          期初金额
    inAmoutTotleAmount!+    入库数量
    inAmoutTotleMoney+      入库金额
    returnAmount+           退货数量
    returnMoney+            退货金额
    removeInAmount+         调入数量
    removeInMoney+          调入金额
    removeOutAmount+        调出数量
    removeOutMoney+         调出金额
    otherInAmount+          其他入库数量
    otherInMoney+           其他入库金额
    otherOutAmount+         其他出库数量
    otherOutMoney+          其他出库金额
    salesOutAmount+         销售出库数量
    salesOutMoney+          销售出库金额
    salesRtnAmount+         销售退货数量
    salesRtnMoney+          销售退货金额
    reportedLossAmount+     报损数量
    reportedLossMoney+      报损金额
    overageAmount+          盘盈数量
    overageMoney+           盘盈金额
    lessAmount+             盘亏数量
    lessMoney+              盘亏金额
    offSetOutAmount+        冲减数量
    offSetOutMoney+         冲减金额
    lastStockAmont!+        期末数量
    lastStockMoney+         期末金额
    theoryStockAmount+      理论库存数量
    theoryStockMoney+       理论库存金额
    realExpendAmount!+      实际用量
    realExpendMoney+        实际用量金额
    theoryExpendAmount!+    理论用量
    theoryExpendMoney+      理论用量金额
    expendAmountDifference!+ 用量差异
    expendMoneyDifference!+ 用量差异金额
    consumeDay              可用天数
  `),
  dp080: orderReportColumns,
  mdgl010: orderColumns,
  mdgl011: orderColumns,
  mdgl012: columns(`
    shopName!   门店名称
    goodsCode!  商品编号
    goodsName!  商品名称
    unitName!   单位
    price!      门店价格
    moneyTax!   含税价格
  `),
  ZXKC_100010: columns(`
    itemName!               品项名称
    shopName                中心名称
    storeName!              中心仓库
    makeTime!               生产日期
    mainUnit!               单位
    jCLastAmount+           上期结存数量
    jCLastMoney+            上期结存金额
    jCLastTaxMoney+         上期结存含税金额
    sumInNum!+              入库数量
    sumInMoney+             入库金额
    sumInTaxMoney+          入库含税金额
    sumOutNum!+             出库数量
    sumOutMoney+            出库金额
    sumOutTaxMoney+         出库含税金额
    checkProfitAmount+      盘盈数量
    checkProfitMoney+       盘盈金额
    checkProfitTaxMoney+    盘盈含税金额
    checkLossesAmount+      盘亏数量
    checkLossesMoney+       盘亏金额
    checkLossesTaxMoney+    盘亏含税金额
    jCCurrentAmount!+       结存数量
    aJCCurrentAmount+       结存辅助数量
    jCCurrentMoney!+        结存金额
    jCCurrentTaxMoney+      结存含税金额
    noExamineCGinAmount+    未审核采购入库
    noExamineQTinAmount+    未审核其他入库
    noExamineWXoutAmount+   未审核外销出库
    noExamineTPoutAmount+   未审核调拨出库
    noExamineQToutAmount+   未审核其他出库
    canUserAmount!+         可用数量
  `),
  LSPS_100070: columns(`
    itemName!               品项名称
    shopName                中心名称
    storeName               中心仓库
    otherSideName!          收货门店
    instoreName             收货仓库
    billDate!               报货日期
    mainUnit!               单位
    inBusPlanAmount!+       报货数量
    outBusPlanAmount+       计划出库数量
    outBusAmount!+          分拣数量
    outAssistAmount+        辅助数量
    standardWeight+         标准重量
    netWeight+              净重
    grossWeight+            毛重
    skinWeight+             皮重
    sellPrice               单价
    sellMoney+              金额
    sellTaxMoney+           税额
    sellIncludeTaxUnitPrice 含税单价
    sellIncludeTaxMoney!+   含税金额
  `),
}

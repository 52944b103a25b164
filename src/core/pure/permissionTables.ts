function readCodes(table: Record<string, string>): ReadonlyMap<string, ReadonlySet<string>> {
  return new Map(Object.entries(table).map(([bill, codes]) => [bill, new Set(codes.trim().split(/\s+/))]))
}

/**
 * Splits a text into a union type of its words, so that the compiler refuses codes missing from the table.
 */
type Words<Text extends string> = Text extends `${infer Line}\n${infer Rest}`
  ? Words<Line> | Words<Rest>
  : Text extends `${infer Word} ${infer Rest}`
    ? Exclude<Word, ''> | Words<Rest>
    : Exclude<Text, ''>

/**
 * The function codes that screens check, by bill type; other codes from the server are dropped. Codes must
 * match exactly, and their spelling differs between bill types (`unReCheck`, `unRecheck`).
 */
const functions = {
  shopOrderBill: `
    view add batch check copy del goodsSize modifyBusinessDate reCheck save unCheck unReCheck
    urgentOrder attachFlag importCommonGoods smartOrder showReferenceMoney addDetail oftenGoodsPlan
    storeShow submitStoreBill unSubmitStoreBill agreedBill refuseBill updateArriveDate
    openSupplement`,
  distributionInBill: `
    view add check save unCheck delete createRtn weighState seenotaxmoney seeprice seetax
    seetaxmoney seewithtaxmoney modifyAmount delDetail checkAndAccept quickAccess scanBarCodes
    scanBarCodesPDA evaluate switchToBatchMode`,
  shopDirectInBill: `
    view check createRtn weighState ediTax editNoTaxMoney editPrice editWithTaxMoney modifyAmount
    save seeNoTaxMoney seePrice seeTax seeTaxMoney seeWithTaxMoney unCheck quickAccess del
    agreeEDIPrice submitStoreBill unSubmitStoreBill agreedBill refuseBill evaluate refreshMoney`,
  shopStraightInBill: `
    view check createRtn weighState ediTax editNoTaxMoney ediPrice editWithTaxMoney editAmount save
    unCheck quickAccess scanBarCodesPDA seeNoTaxMoney seeTaxMoney seeWithTaxMoney mdfWorkDate
    shopStraightDZCImportMdfAmount`,
  shopMoveApplyBill: 'view add check save unCheck delete checkRegion',
  shopCheckBill: `
    add view check save unCheck rdCheck unReCheck weighState del refreshAccounts seeCheckMoney
    seeMoney seeAmount seeDiffAmount seeCheckOutMoney modifyCheckDate bomCheck scanCode
    addItemsInstock scanBarCodes scanBarCodesPDA`,
  shopDirectRtnBill: 'view add check del save unCheck billType',
  shopStockInBill: `
    add view check save del unCheck reCheck unReCheck weighState editAmount seeWithTaxMoney
    editWithTaxMoney editNoTaxMoney seeNoTaxMoney seePrice editPrice seeTaxMoney editTax agree
    billMemoRequired batchSetProducedate quickAccess seeFreight submitStoreBill unSubmitStoreBill
    agreedBill refuseBill editGive scanBarCodesPDA evaluate refreshMoney delDetail
    shopInDZCImportMdfAmount`,
  stockApplyBill: `
    add view copy check save del unCheck modifyBusinessDate reduce importCommonGoods oftenGoodsPlan
    submitStoreBill unSubmitStoreBill agreedBill refuseBill mdfConsultMoney reCheck unReCheck`,
  shopMoveInBill: 'view check save unCheck',
  shopMoveOutBill: `
    add view check save delete unCheck weighState editAmount editMoney editPrice editTaxMoney
    editTax`,
  distributionOutBill: `
    add view viewNoAuto check save del unCheck billWeighState seeNoTaxMoney seePrice seeTax
    seeTaxMoney seeWithTaxMoney costPrice costMoney reCheck unReCheck editGive scanBarCodesPDA`,
  otherOutBill: 'add view check save del unCheck reCheck weighState unReCheck scanBarCodesPDA',
  stockOrderBill: `
    add view check save del unCheck copy sendbilltosupplieredi zctaxinmoney zcincostmoney
    editzcincostmoney zcinmoneywithtax editzcinmoneywithtax zctaxrate editzctaxrate zcprice
    editzcunitprice zpincostmoney editzpincostmoney zpinmoneywithtax editzpinmoneywithtax zpprice
    editzpunitprice zptaxinmoney zptaxrate editzptaxrate editzpcount recallbillfromedi
    submitStoreBill unSubmitStoreBill agreedBill refuseBill editGive importCommonGoods
    oftenGoodsPlan sendBillToSupplierMail pushTolvaData`,
  departmentReceiveBill: `
    add view check save del unCheck reCheck unReCheck weighState departmentBOM editAmount
    editMainBill submitStoreBill unSubmitStoreBill agreedBill refuseBill scanBarCodesPDA`,
  salesOutBill: `
    view del add save check unCheck reCheck unReCheck weighState editNoTaxMoney editWithTaxMoney
    editTax ediPrice editGive scanBarCodesPDA`,
  stockApplySend: 'add del save modifySupplier getDefaultSupplier',
  breakBill: `
    add view check save del bomBreak foodBreak unCheck submitStoreBill unSubmitStoreBill agreedBill
    refuseBill`,
  distributionOutBill4cld: `
    view add save del delDetail submit drawback check unCheck copy seePriceMoney editBatchCode
    reCheck unReCheck editFreight inputMultipleDetails sortingState sorting calculationInventory`,
  insideMoveBill: `
    view add check save unCheck reCheck unReCheck del weighState modifyUnit insideMoveBOM
    insideMoveFood editAmount submitStoreBill unSubmitStoreBill agreedBill refuseBill`,
  salesOutBill4cld: `
    view add addDetail save del delDetail submit drawback check unCheck copy seeCostPriceMoney
    seeSalePriceMoney editSalePriceMoney reCheck unReCheck inputMultipleDetails`,
  uniformDistributionRtnBill: `
    add view check save del unCheck reCheck unRecheck weighState taxOutmoney noTaxOutmoney seePrice
    taxAmount taxRete combinedBatchImport`,
  stockOrderBill4cld: `
    view add save del delDetail submit drawback check unCheck reCheck unReCheck copy
    inputMultipleDetails canSeeMoney allowModifyMoney sendToEDI modifySupplier clear changeOrgan
    changeBusDate changeArrivalDate changeBillType changeUnit priceInTax dayNum`,
  foodSamplBill: 'save del process cancelprocess print',
  stockInBill4cld: `
    view add save del delDetail submit drawback check unCheck copy reCheck unReCheck weighState
    inputMultipleDetails canSeeMoney modifySupplier changeOrgan changeBusDate changeBillType`,
  shopStraightRtnBill: 'add view check save del unCheck reCheck',
  carBill: 'add view check save del unCheck addDetail delDetail modifyProductAmount weighState',
  centerCheckBill4cld: `
    view add save del delDetail submit drawback check unCheck copy reCheck unReCheck allAddDetail
    importMustItems importCheckItems uploadFiles actualAmountZero actualAmountEqualsAcc`,
  centerCheckIn4cld: 'view add save del submit drawback check unCheck reCompute reStoreBill canSeeMoney',
  centerCheckOut4cld: 'view add save del submit drawback check unCheck reCompute reStoreBill canSeeMoney',
  foodReckonBill: 'view del add save check unCheck createOrder',
  shopReturnBill: `
    view add check del save unCheck reCheck unReCheck seePrice seeNoTaxMoney seeWithTaxMoney seeTax
    seeTaxMoney`,
  centerInside4cld: `
    add save delDetail view del submit drawback check unCheck reCompute showRecycle reStoreBill
    printBill exportBill canSeeMoney reCheck unReCheck copy editMoneyAfterSubmit seeMoneyWithTax
    inputMultipleDetails`,
  directOrderBill: `
    add view check save del unCheck copy sendBillToSupplierEdi seePrice seeNoTaxMoney
    seeWithTaxMoney seeTaxMoney seeTax editPrice editNoTaxMoney editWithTaxMoney editTax
    editOrderAmount sendBillToSupplierEmail backBillFromSupplierEdi submitStoreBill
    unSubmitStoreBill agreedBill refuseBill`,
  shopStraightOrderBill: `
    add view check save del unCheck sendBillToSupplierEdi seeTaxPrice seeWithTaxMoney seeTaxMoney
    seeTax editPrice editMoney editMoneyWithTax seeCostTaxes seeCostPriceWithTax seeCostMoneyWithTax
    seeCostPrice seeNoTaxCostMoney sendBillToSupplierEmail backBillFromSupplierEdi`,
  stockApplyBill4cld: 'view add save del delDetail submit drawback check unCheck copy',
  dispatchBill4cld: 'view',
  itemSearch4cld: 'view',
  unifyReturnBill4cld: `
    view add save del delDetail submit drawback check unCheck reCheck unReCheck canSeeMoney
    seeCostPriceMoney changeBusDate`,
  stockQuotation: `
    add view check save del unCheck reCheck cancelRecheck seeWithTaxMoney editWithTaxMoney
    editNoTaxMoney seeNoTaxMoney seePrice editPrice seeTaxMoney editTax agree submitStoreBill
    unSubmitStoreBill agreedBill refuseBill refreshMoney sendBillToSupplierEdi
    reSendBillToSupplierEdi`,
  stockPriceParity: `
    add view check save del unCheck recheck cancelRecheck submitStoreBill unSubmitStoreBill
    agreedBill refuseBill batchSet lowPriceWrite refresh sumLowPriceWrite sendEdi`,
  shopOrderSend: `
    uniformDistribution directSendDistribution straightSendDistribution assign assignAndEnd unassign
    save seeSendGoodsDetail getDefaultSupplier`,
} as const
export const billFunctions = readCodes(functions)
/** A named type, so that compiler errors about a missing bill type show this name. */
export type BillType = Extract<keyof typeof functions, string>
export type BillFunction<Type extends BillType = BillType> = Words<(typeof functions)[Type]>

/** Codes that switch on optional behaviour of a bill type. */
const switches = {
  shopDirectInBill: 'editBusinessDate checkPrice modifyCode sysEnableApproval',
  shopMoveApplyBill: 'selectGoodsByPlan editWorkDate shopMoveOutAdd limitOrgan',
  distributionInBill: 'modifyUnit modifyWorkDate SysOpenAcceptGroup',
  departmentReceiveBill: 'viewSubject sysEnableApproval',
  shopOrderBill: `
    sysOrderGoodsAttachPlan SysSmartOrderRefShop SysShopOrderViewHouses directSelectSup
    sysArriveDateNull sysOrderGoodsAttachShow sysOrderBillSupplement`,
  stockOrderBill: 'sysstockordermodifyunit sysEnableApproval sysSubmitApprovalCanEdit',
  distributionOutBill: `
    sysMultiOutHouseForTPC sysModifyDistrOutUnit4Send seeExpressFlag seeBillType seePieceAmount
    seeFreight noEnoughAmount`,
  shopCheckBill: 'defaultPlan showUnit2column viewSync',
  shopStockInBill: `
    sysStockProductionDate SysEnableAutoShopInAddDetail sysEnableApproval checkNotWorkDate
    stockInBillForceCheck`,
  carBill: 'sysCarBillChangeAmount SysDefaultDate',
  breakBill: 'isBillType sysEnableApproval',
  directOrderBill: 'sysEnableApproval',
  shopStraightInBill: 'checkPrice',
  shopStraightOrderBill: 'ShopStraightInCustomPriceAndMoney ShopStraightInGoodsRepeat',
  insideMoveBill: 'sysEnableApproval',
  stockQuotation: 'SysEnableStockQuotationApproval SysStockQuotationInquiry SysCanModifyReturnPrice',
  shopOrderSend: 'shopOrderSend4Amount sysMainSelectWays SysNoSendReason SysShowZtAmount',
  stockApplyBill: 'SysStockApplyStockEmpDefault',
} as const
export const billSwitches = readCodes(switches)
export type BillSwitch<Type = BillType> = Type extends keyof typeof switches
  ? Words<(typeof switches)[Type]>
  : never

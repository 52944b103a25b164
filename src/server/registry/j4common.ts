/*
 * Builds request records for lists of shops, warehouses, staff, suppliers and goods; nothing is
 * sent here. Each record is made when its entry is called, so the user's ids are those of the
 * login record at that moment. The path prefix decides whose data is asked for: the user's own
 * organisation, or one that the caller names. Two entries wrap a private row in a function,
 * because their callers pass an object instead of plain ids.
 */
import type { Fields } from './request'
import { get, search } from './rows'

/**
 * `{shopId}` is filled in from the login record, so a row with this prefix takes no organisation
 * from its caller.
 */
const userOf = '/accounts/{shopId}/users/{userId}'
/**
 * `{accountId}` isn't in the login record, so it becomes the first, required argument: for user U,
 * `getHousesByUserId('A')` asks for `/accounts/A/users/U/houses`. Moving a row from one prefix to
 * the other changes what its callers must pass.
 */
const userAt = '/accounts/{accountId}/users/{userId}'

/**
 * The path doesn't name `id`, so `args` has to; otherwise the row would take no argument and
 * `'{id}'` would be filled with undefined.
 */
const departments = get(`${userOf}/department/report`, { id: '{id}' }, { args: ['id'] })
const linesByScannedCode = search(`${userAt}/getscancodebysm`)

interface ScannedCode {
  /** The organisation whose goods are searched. */
  shopId: string | number
  /**
   * Sent in the query string; the body stays empty.
   */
  query: Fields
}

/** Lookups that the bill screens share. The server lists warehouses like organisations, under `shops`. */
export const j4common = {
  getUserManageShop: get(`${userOf}/shops`, { m: 'getShopListByHouseAndShopArea', selAll: 'on' }),
  queryShopListByEmpId: get(`${userOf}/shops`, { m: 'queryShopListByEmpId' }),
  getListShop4Except: get(`${userOf}/shops`, { m: 'getListShop4Except', selAll: 'on' }),
  getListShop4ExceptPS: get(`${userOf}/shops`, { m: 'getListShop4ExceptPS', selAll: 'on' }),
  list4ShopOtherOrderBill4Edit: get(`${userOf}/shops`, { m: 'list4ShopOtherOrderBill4Edit' }),
  list4ShopOrderBill4Edit: get(`${userOf}/shops`, { m: 'list4ShopOrderBill4Edit' }),
  getShopByLoginId: get(`${userOf}/shops`, { m: 'getShopByLoginId' }),
  getShopListByHouse: get(`${userOf}/shop`, { m: 'getShopListByHouse' }),
  getShopType: get(`${userOf}/shopType`, { m: 'filterlist' }),
  getShopAreaList: get(`${userOf}/shoparea`, { m: 'getShopAreaList' }),
  getRdcListData: get(`${userOf}/rdcs`),
  getDistributionClassByKeyword: get(`${userOf}/distributionClass`, {
    m: 'getDistributionClassByKeyword',
    selAll: 'on',
  }),

  selListGoodsByHouse4Food: get(`${userOf}/houses`, { m: 'selListGoodsByHouse4Food', selAll: 'on' }),
  selJoinListGoodsByHouse4Food: get(`${userOf}/houses`, { m: 'selJoinListGoodsByHouse4Food', selAll: 'on' }),
  getHouseBylist4ShopOrderBill: get(`${userAt}/houses`, { m: 'list4ShopOrderBill' }),
  getHousesByUserId: get(`${userAt}/houses`, { m: 'getHousesByUserId' }),
  house4ShopInHoserOrderBill: get(`${userAt}/houses`, { m: 'list4ShopInHoserOrderBill' }),
  house4ShopOutHoserOrderBill: get(`${userAt}/houses`, { m: 'list4ShopOutHoserOrderBill' }),
  getGoodsAmountHouses: get(`${userAt}/houses`, { m: 'getGoodsAmountHouses' }),
  hGetHouseByGoods: get(`${userAt}/houses`, { m: 'getHouseByGoods' }),
  /** Lists warehouses. The approval workflow calls this without an organisation. */
  getGoodsByShop: get('/accounts/{accountId|shopId}/users/{userId}/houses'),

  // Without an organisation, or with one that has no id, the request carries an empty `id` instead
  // of dropping it. An id of 0 is kept, because `??` replaces only null and undefined.
  getDepartment: (organisation?: { id?: string | number | null } | null) =>
    departments(organisation?.id ?? ''),
  getStockEmp: get(`${userOf}/employee`, {}, { autoErrorMsg: false }),
  getListByRoleApp: get(`${userOf}/role`, { m: 'getListByRoleApp' }, { autoErrorMsg: false }),
  getRoleByUser: get(`${userOf}/role`, { m: 'getRoleByUser', selAll: 'on' }),

  getSuppliers: search(`${userAt}/suppliers`),
  getOftenEmpShopSupplierList: get(`${userOf}/suppliers`, { m: 'getOftenEmpShopSupplierList' }),
  getSupplierListByKeywordOfselAll: get(`${userOf}/suppliers`, { m: 'getListByKeywordOfselAll' }),

  getGoods: get(`${userOf}/goods`),
  getGoodsByBarCode4Modify: get(
    `${userOf}/goods`,
    { m: 'getGoodsByBarCode4Modify', barCodes: '{barCode}' },
    { args: ['barCode'] },
  ),
  // `query` must follow the spread: the row brings an empty query of its own, which would
  // otherwise replace the caller's.
  getScanCodeBySM: ({ shopId, query }: ScannedCode) => ({ ...linesByScannedCode(shopId), query }),

  getBusinessTypes: get(`${userOf}/businessTypes`),
  getOrderPlans: get(`${userAt}/oftenOrderGoodPlans`, { m: 'getOrderPlans' }),
  getOrderPlanList: get(`${userAt}/orderGoodPlans`, { m: 'getOrderPlanList' }),
  getRefuseReasonList: get(`${userOf}/refuseReason/getList`, { m: 'getList' }, { autoErrorMsg: false }),
  /** Works for every kind of bill. Rejects if the approval workflow doesn't apply to the bill. */
  checkUseApprovalByBill: get(
    '/accounts/{shopId}/stockinbills/users/{userId}',
    { m: 'checkUseApprovalByBill' },
    { autoErrorMsg: false },
  ),

  getFoodsUnitAndMake: search('/accounts/food', { m: 'getFoodsUnitAndMake' }),
  getFoodTypelist: get('/accounts/food', { m: 'getFoodTypelist' }),
  getCpSshList: get('/accounts/food', { m: 'getCpSshList' }),
}

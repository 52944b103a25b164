import type { Fields } from './request'
import { del, get, post, put, search } from './rows'

const bills = '/accounts/{shopId}/centerInside4cld'
const bill = `${bills}/{billId}` as const

const operate = (m: string) => put(bill, { m })
const operateAsUser = (m: string) => put(`${bill}/users/{userId}`, { m })

const movableItems = search(`${bills}/dt/itemselect`)
const userOf = '/accounts/{shopId}/users/{userId}'
const houses = get(
  `${userOf}/houses`,
  {
    typeid: '0430_0400_0100',
    m: 'getStoreListFromShop',
    shopId: '{centreId}',
    inOut: '{side}',
    keyword: '{keyword}',
  },
  { args: ['centreId', 'side', 'keyword?'] },
)

interface HouseSearch {
  /** The distribution centre's id. */
  shopId: string | number
  inOutHouseFlag: 'inStoreList' | 'outStoreList'
  keyword?: string | null
}

/** Transfers between two warehouses of a centre. Their paths address a bill without the user. */
export const centerInside4cld = {
  getOrderListData: search(`${bills}/users/{userId}`),
  getBillOtherAuth: get(`${bills}/function/{billId}`),
  getOrderDetails: get(bill),
  createOrder: post(bills),
  saveOrder: put(bill),
  deleteOrder: del(bill),
  submitOrder: put(`${bill}/`, { m: 'submitBill' }),
  returnOrder: operate('returnBill'),
  checkOrder: operate('editAndCheck'),
  uncheckOrder: operate('unCheck'),
  copyOrder: operate('copyBill'),
  checkAgain: operate('reCheck'),
  unReCheck: operate('unReCheck'),
  checkMulity: put(`${bills}/`, { m: 'batchCheck' }),

  checkBill: operateAsUser('editAndCheck'),
  unCheckBill: operateAsUser('unCheck'),
  reCheckBill: operateAsUser('reCheck'),
  unReCheckBill: operateAsUser('unReCheck'),
  submitBill: operateAsUser('submitBill'),
  returnBill: operateAsUser('returnBill'),

  /** Takes the page request, which the caller also sends as the body. */
  getItemList: ({ inHouseId, outHouseId, busDate, goodsTypeId }: Fields) => ({
    ...movableItems(),
    query: { inHouseId, outHouseId, busDate, goodsTypeId },
  }),
  getHouseList: ({ shopId, inOutHouseFlag, keyword }: HouseSearch) =>
    houses(shopId, inOutHouseFlag, keyword ?? ''),
  getBusinessTypes: get(`${userOf}/businessTypes`, {
    typeid: '0430_0400_0100',
    m: 'list4billBusTypeList',
    keyword: '',
  }),
  getItemByClass: search('/accounts/{accountId}/centerInside4cld/users/{userId}/centerInDetails'),
  getItemUnit: get(`${userOf}/goods/{goodsId}/units`),
}

/*
 * Checks the records that registry entries build, without sending any. The login record is filled
 * first, then the table calls one entry per row and sets its result beside the expected fields.
 * The cases cover what plain rows don't show: shared rows that are replaced, organisations that
 * fall back to the user's own, wrappers that take an object, and bodies that must stay lists.
 */
import { expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { apiRegistry as api } from '.'

// Vitest lifts this call above the imports, so the registry loads with the fake device. Its id,
// `now`, differs from the one in the state below, so the sign-in and sign-out cases show which of
// the two each request uses.
vi.mock('@/device/bridge', () => ({ $qyNative: { device: { getUuid: () => 'now' } } }))

// The state has to be set before the table below: its requests are built while the file loads, not
// when the tests run, so a `beforeEach` would come too late.
store.SETSTATE({ urserNameX: 'name', deviceId: 'at sign-in' })
// `S` and `U` are kept apart from the ids that the cases pass, such as `A` and `B`, so a url shows
// where each id came from.
store.SET_LOGINER({ loginerShopId: 'S', loginerId: 'U', loginerPassword: 'secret', loginerUuid: 'token' })

/**
 * The prefix is written out rather than taken from the code under test.
 */
const organisation = '/mbapi/accounts/S'
const user = `${organisation}/users/U`

// Each row holds a title, a built request and the fields it must have. For example,
// `getGoodsList({ shopId: 'A', customerId: 'C' })` must give `/accounts/A/users/S/…/C`: the
// caller's organisation fills the first place, and the user's own organisation stands where a user
// id normally does.
test.each([
  [
    'an operation that the cloud bills share',
    api.stockInBill4cld.checkOrder('B'),
    { url: `${organisation}/stockInBill/B/users/U`, query: { m: 'examineBill' } },
  ],
  [
    'a row written over a shared one',
    api.salesOutBill4cld.copyOrder('B'),
    { url: `${organisation}/salesout/B`, query: { userId: 'U', m: 'copy' } },
  ],
  [
    'a choice beside the bill',
    api.distributionOutBill4cld.checkOrderByBusinessDate('B', 1),
    { url: `${organisation}/distributionOutBills/B/users/U`, query: { m: 'editAndCheck', resetDate: 1 } },
  ],
  [
    'flags',
    api.centerCheckBill4cld.saveOrderSilence(),
    { url: `${organisation}/centerCheckBill4cld`, loading: false },
  ],
  [
    'an attachment',
    api.unifyReturnBill4cld.deleteFile('B'),
    { url: '/mbapi/hsm/delete', query: { entityName: 'StoreBill', id: 'B', billfilesId: '' } },
  ],
  [
    "the caller's own parameters",
    api.stockInBill4cld.getItemByBarCode({ shopId: 'A', query: { barCode: '690' } }),
    { url: '/mbapi/accounts/A/stockInBill/users/U/scancode', query: { barCode: '690' }, data: {} },
  ],
  [
    'a page request',
    api.centerInside4cld.getItemList({ inHouseId: 1, outHouseId: 2, busDate: 'D', start: 0 }),
    { query: { inHouseId: 1, outHouseId: 2, busDate: 'D', goodsTypeId: undefined }, data: {} },
  ],
  [
    "another organisation's warehouses, with an empty keyword",
    api.centerInside4cld.getHouseList({ shopId: 'C', inOutHouseFlag: 'inStoreList' }),
    { url: `${user}/houses`, data: { shopId: 'C', inOut: 'inStoreList', keyword: '' } },
  ],
  [
    'business types, with an empty keyword',
    api.centerInside4cld.getBusinessTypes(),
    { data: { typeid: '0430_0400_0100', m: 'list4billBusTypeList', keyword: '' } },
  ],
  [
    "the user's organisation where the picker gives none",
    api.stockApplyBill4cld.getItemByClass(),
    { url: `${organisation}/applyBill/users/U/centerInDetails` },
  ],
  ['the same for item classes', api.common.getItemClass(''), { url: `${user}/goodTypes` }],
  [
    'a path with words in the place of ids',
    api.common.getItemUnitBarCode({ goodsId: 'G', barCode: '6/9' }),
    { url: '/mbapi/accounts/shopId/users/userId/goods/G/units/barCode/6%2F9' },
  ],
  [
    'the silent sign-in',
    api.common.silentLogin(),
    { data: { username: 'name', password: 'secret', uuid: 'token', deviceId: 'now' }, autoErrorMsg: false },
  ],
  ['the sign-out', api.common.logout(), { data: { username: 'name', deviceId: 'at sign-in' } }],
  [
    'the approval workflow',
    api.breakBill.refuseBill('B'),
    { type: 'requestPut', url: `${organisation}/breakBills/B/users/U`, query: { m: 'refuseBill' } },
  ],
  [
    'the approval workflow of quotations',
    api.stockQuotation.refuseBill('B'),
    { url: `${organisation}/stockquotationbills/B/users/U`, query: { m: 'refuseBillApproval' } },
  ],
  [
    'the price refresh of a quotation',
    api.stockQuotation.refreshAccounts('B'),
    { url: `${organisation}/stockquotationbills/B/users/U`, query: { m: 'refreshAccounts' }, data: {} },
  ],
  [
    'a batch audit, its ids as a list',
    api.directOrderBill.batchCheck(['A', 'B']),
    { url: `${organisation}/directOrder/users/U`, query: { m: 'batchCheck' }, data: ['A', 'B'] },
  ],
  [
    "the user's organisation for the warehouses of the approval workflow",
    api.j4common.getGoodsByShop(),
    { url: `${user}/houses` },
  ],
  ['departments of no organisation', api.j4common.getDepartment(), { data: { id: '' } }],
  [
    'an organisation in the place of the user',
    api.salesOut.getGoodsList({ shopId: 'A', customerId: 'C' }),
    { url: '/mbapi/accounts/A/users/S/salesoutbilldetails/C' },
  ],
  [
    'labels before the ids of a path',
    api.uniformDistributionOutBill.getHouse4NoEnoughAmountGoods({ orderId: 'B', goodsId: 'G' }),
    { url: `${organisation}/distributionOutBills/billId/B/goodsId/G/users/U` },
  ],
])('describes %s', (_, request, expected) => {
  // Object keys that an expectation leaves out aren't compared, so a case can pin the url alone.
  // Lists must agree in length too.
  expect(request).toMatchObject(expected)
})

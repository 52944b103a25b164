import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { get, post, put, search } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'
// The server expects the literal words "shopId" and "userId" here, not the ids.
const unitsOfGoods = '/accounts/shopId/users/userId/goods/{goodsId}/units'

const signIn = post('/login/')
// Runs in the background, so the user may leave the screen meanwhile.
const signInSilently = post('/login/', {}, { autoErrorMsg: false, reads: true })
const signOut = post('/logout/')
const unitsByBarCode = get(`${unitsOfGoods}/barCode/{barCode}`)

export const common = {
  login: signIn,
  silentLogin: () => ({
    ...signInSilently(),
    data: {
      username: store.urserNameX,
      password: store.loginer.loginerPassword,
      uuid: store.loginer.loginerUuid,
      deviceId: $qyNative.device.getUuid(),
    },
  }),
  /** Sends the device id that the sign-in used; the current one may differ. */
  logout: () => ({ ...signOut(), data: { username: store.urserNameX, deviceId: store.deviceId } }),
  changePassword: put(userOf, { m: 'changePwd' }),
  getVersionUpdate: get(`${userOf}/systemParams/version`),

  getItemUnit: get(unitsOfGoods),
  getItemUnitBarCode: ({ goodsId, barCode }: { goodsId: string | number; barCode: string }) =>
    unitsByBarCode(goodsId, barCode),
  getItemClass: get('/accounts/{accountId|shopId}/users/{userId}/goodTypes'),
  getGoodsListData: get(`${userOf}/goods`),

  getBusinessTypeListData: get(`${userOf}/businessTypes`),
  getRdcListData: get(`${userOf}/rdcs`),
  getSourceListData: get(`${userOf}/sources`),
  getCustomerListData: get(`${userOf}/customer`),
  getSubCustomerListData: get(`${userOf}/subcustomer`),
  getInShopListData: get(`${userOf}/shopsByRdc`),
  getStoreListData: get('/accounts/{accountId}/users/{userId}/houses'),
  getSupplierListData: get('/accounts/{accountId}/users/{userId}/suppliers'),
  getAccountListData: search(`${userOf}/busUsers`),
}

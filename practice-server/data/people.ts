import { named } from './records'

export interface Account {
  /** What is typed at sign-in. */
  username: string
  password: string
  id: string
  code: string
  name: string
  /** "0" store, "1" centre, "2" area, "3" enterprise */
  organType: string
  shopId: string
  shopName: string
  roleIds: string[]
  /** Holds every right; without it only `fewRights`. */
  allRights: boolean
  /** A sign-in on one device can't be taken over by another. */
  exclusive: boolean
}

const account = (username: string, rest: Partial<Account> & Pick<Account, 'id' | 'name'>): Account => ({
  username,
  password: '123456',
  code: username.toUpperCase(),
  organType: '0',
  shopId: 's01',
  shopName: '梧桐路店',
  roleIds: ['r1'],
  allRights: true,
  exclusive: false,
  ...rest,
})

export const accounts = [
  account('store', { id: 'u1', name: '王芳' }),
  account('center', {
    id: 'u2',
    name: '李强',
    organType: '1',
    shopId: 'c01',
    shopName: '城东配送中心',
    roleIds: ['r2'],
  }),
  account('admin', { id: 'u3', name: '陈静', organType: '3', roleIds: ['r1', 'r2', 'r3'] }),
  account('trainee', { id: 'u4', name: '小赵', roleIds: [], allRights: false }),
  account('store2', { id: 'u6', name: '林悦', shopId: 's02', shopName: '河滨广场店' }),
  account('kiosk', { id: 'u5', name: '收货台', exclusive: true }),
]

/** The token with which a device that was signed in before signs in again by itself. */
export const silentToken = (username: string) => `silent ${username}`

/** What the account with few rights may do: look at three bill types and order goods. */
export const fewRights = [
  'shopOrderBill.view',
  'shopOrderBill.add',
  'shopOrderBill.save',
  'shopStockInBill.view',
  'stockInBill4cld.view',
]

export const roles = [named('r1', '店长'), named('r2', '仓库主管'), named('r3', '财务')]

export const buyers = [named('e1', '周磊'), named('e2', '吴敏')]

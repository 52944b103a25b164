import { named } from './records'

export interface Account {
  /** The name that the user types to sign in. */
  username: string
  password: string
  id: string
  code: string
  name: string
  /** "0" store, "1" centre, "2" area, "3" enterprise. */
  organType: string
  shopId: string
  shopName: string
  roleIds: string[]
  /** The account has all rights; otherwise only `fewRights`. */
  allRights: boolean
  /** The account can't be signed in on a second device. */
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

/** The token for the silent sign-in of a known device. */
export const silentToken = (username: string) => `silent ${username}`

/** The rights of a restricted account: view three bill types and order goods. */
export const fewRights = [
  'shopOrderBill.view',
  'shopOrderBill.add',
  'shopOrderBill.save',
  'shopStockInBill.view',
  'stockInBill4cld.view',
]

export const roles = [named('r1', '店长'), named('r2', '仓库主管'), named('r3', '财务')]

export const buyers = [named('e1', '周磊'), named('e2', '吴敏')]

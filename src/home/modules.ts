import type { AppType } from '@/core/pure/appType'
import { billFamilies, type BillFamilyName } from '@/core/pure/billFamilies'
import type { BillType } from '@/core/pure/permissionTables'
import { $qyAuth } from '@/core/state/auth'
import { $qyUtils } from '@/core/state/utils'
import type { Picture } from './pictures'

/** A tile of the home screen, and the screen that it opens. */
export interface ModuleRecord extends Picture {
  /** The user needs at least one function of this bill type. Also the module's id on the server. */
  auth: BillType
  label: string
  path: string
  /** The middle tab opens the first create path in the list. */
  defaultCreatePath?: string
  /** A further code by which the server's to-dos name the module. */
  alias?: string
  moduleType?: 'foodSafe'
  moduleName?: string
  moduleCode?: number
}

type Rest = Pick<ModuleRecord, 'defaultCreatePath' | 'alias' | 'moduleType' | 'moduleName' | 'moduleCode'>

const bill = (
  family: BillFamilyName,
  iconSrc: Picture['iconSrc'],
  tone: Picture['tone'],
  rest?: Rest,
): ModuleRecord => {
  const { rights, title } = billFamilies[family]
  return { auth: rights, label: title, path: `/${family}`, iconSrc, tone, ...rest }
}

const inGroup =
  (moduleCode: number, moduleName: string, tone: Picture['tone']) =>
  (family: BillFamilyName, iconSrc: Picture['iconSrc'], rest?: Rest) =>
    bill(family, iconSrc, tone, { moduleCode, moduleName, ...rest })

const ordering = inGroup(1, '订货管理', 'blue')
const receiving = inGroup(2, '入库管理', 'green')
const issuing = inGroup(3, '出库管理', 'orange')
const stock = inGroup(4, '库存管理', 'violet')

const modules: Record<AppType, readonly ModuleRecord[]> = {
  cld: [
    bill('distributionOutBill4cld', 'truck', 'orange', {
      defaultCreatePath: '/createDistributionOutBill4cld',
    }),
    bill('salesOutBill4cld', 'sale', 'orange'),
    bill('stockOrderBill4cld', 'cart', 'blue'),
    bill('stockInBill4cld', 'in', 'green'),
    bill('centerCheckBill4cld', 'count', 'violet'),
    bill('centerCheckIn4cld', 'surplus', 'violet'),
    bill('centerCheckOut4cld', 'shortage', 'violet'),
    bill('centerInside4cld', 'swap', 'orange'),
    bill('stockApplyBill4cld', 'request', 'blue'),
    {
      auth: 'itemSearch4cld',
      label: '品项查询',
      path: '/itemSearch4cld',
      iconSrc: 'search',
      tone: 'violet',
    },
    bill('unifyReturnBill4cld', 'return', 'green'),
  ],
  j4: [
    ordering('shopOrder', 'cart', { defaultCreatePath: '/createShopOrder' }),
    receiving('unifyOrder', 'truck', { alias: 'unifyOrder' }),
    receiving('sendOrder', 'direct', { alias: 'sendOrder' }),
    receiving('directOrder', 'through'),
    ordering('moveOrder', 'swap', { alias: 'moveOrder' }),
    stock('checkBill', 'count', { alias: 'checkBill' }),
    receiving('sendReturnOrder', 'return', { alias: 'sendReturnOrder' }),
    receiving('stockInBill', 'in', { alias: 'stockInBill' }),
    ordering('stockApply', 'request'),
    ordering('stockApplySend', 'dispatch'),
    ordering('shopOrderSend', 'dispatch'),
    issuing('shopMoveOut', 'swap'),
    receiving('shopMoveIn', 'swap'),
    issuing('uniformDistributionOut', 'truck', { alias: 'uniformDistributionOut' }),
    issuing('otherOut', 'out'),
    ordering('stockOrder', 'cart'),
    issuing('departmentReceive', 'person'),
    issuing('salesOut', 'sale'),
    issuing('breakBill', 'loss'),
    issuing('insideMoveBill', 'house'),
    receiving('uniformDistributionRtnBill', 'return'),
    stock('foodSamples', 'bowl', { moduleType: 'foodSafe' }),
    stock('carBill', 'pot'),
    receiving('shopStraightRtnBill', 'return'),
    stock('foodReckonBill', 'forecast'),
    receiving('shopReturnBill', 'return'),
    ordering('directOrderBill', 'direct'),
    ordering('shopStraightOrderBill', 'through'),
    stock('stockQuotation', 'price'),
    stock('stockPriceParity', 'scales'),
  ],
}

export interface TodoModule extends Picture {
  /** The group's name in the server's to-dos. */
  name: string
}

const todoModules: readonly TodoModule[] = [
  { name: '库存管理', iconSrc: 'house', tone: 'violet' },
  { name: '连锁配送', iconSrc: 'truck', tone: 'green' },
  { name: '生产管理', iconSrc: 'pot', tone: 'orange' },
  { name: '外销管理', iconSrc: 'sale', tone: 'blue' },
  { name: '审批中待办', iconSrc: 'approve', tone: 'red' },
]

export const getManageModule = (appType: AppType = $qyUtils.getAppType()) => modules[appType]

/** Returns the create screen that the middle tab opens, and the permission that it needs. */
export const getDefaultCreate = (appType?: AppType) =>
  getManageModule(appType).flatMap(({ defaultCreatePath: path, auth }) =>
    path ? [{ path, auth: `${auth}.add` as const }] : [],
  )[0]

/** The groups of the to-dos; cloud servers have none. */
export const getTodoModule = (appType: AppType = $qyUtils.getAppType()): readonly TodoModule[] =>
  appType === 'j4' ? todoModules : []

export type Tile = ModuleRecord & { disabled: boolean }

/** On-premises servers hide modules that the user may not open; cloud servers show them greyed. */
export const toTiles = (records: readonly ModuleRecord[]): Tile[] =>
  records
    .map((module) => ({ ...module, disabled: !$qyAuth(module.auth) }))
    .filter(({ disabled }) => !disabled || $qyUtils.appTypeIs('cld'))

import type { AppType } from '@/core/pure/appType'
import { billFamilies, type BillFamilyName } from '@/core/pure/billFamilies'
import type { BillType } from '@/core/pure/permissionTables'
import { $qyAuth } from '@/core/state/auth'
import { $qyUtils } from '@/core/state/utils'
import type { Picture } from './pictures'

/** What a tile of the home screen opens. */
export interface ModuleRecord extends Picture {
  /** The bill type of whose functions the user must hold one; also names the module to the server. */
  auth: BillType
  label: string
  path: string
  /** The main frame's middle tab opens the first one there is. */
  defaultCreatePath?: string
  /** Another code by which to-dos name the module. */
  alias?: string
  moduleType?: 'foodSafe'
  moduleName?: string
  moduleCode?: number
}

type Rest = Pick<ModuleRecord, 'defaultCreatePath' | 'alias' | 'moduleType' | 'moduleName' | 'moduleCode'>

const bill = (
  auth: BillType,
  family: BillFamilyName,
  iconSrc: Picture['iconSrc'],
  tone: Picture['tone'],
  rest?: Rest,
): ModuleRecord => ({ auth, label: billFamilies[family].title, path: `/${family}`, iconSrc, tone, ...rest })

const inGroup =
  (moduleCode: number, moduleName: string, tone: Picture['tone']) =>
  (auth: BillType, family: BillFamilyName, iconSrc: Picture['iconSrc'], rest?: Rest) =>
    bill(auth, family, iconSrc, tone, { moduleCode, moduleName, ...rest })

const ordering = inGroup(1, '订货管理', 'blue')
const receiving = inGroup(2, '入库管理', 'green')
const issuing = inGroup(3, '出库管理', 'orange')
const stock = inGroup(4, '库存管理', 'violet')

const modules: Record<AppType, readonly ModuleRecord[]> = {
  cld: [
    bill('distributionOutBill4cld', 'distributionOutBill4cld', 'truck', 'orange', {
      defaultCreatePath: '/createDistributionOutBill4cld',
    }),
    bill('salesOutBill4cld', 'salesOutBill4cld', 'sale', 'orange'),
    bill('stockOrderBill4cld', 'stockOrderBill4cld', 'cart', 'blue'),
    bill('stockInBill4cld', 'stockInBill4cld', 'in', 'green'),
    bill('centerCheckBill4cld', 'centerCheckBill4cld', 'count', 'violet'),
    bill('centerCheckIn4cld', 'centerCheckIn4cld', 'surplus', 'violet'),
    bill('centerCheckOut4cld', 'centerCheckOut4cld', 'shortage', 'violet'),
    bill('centerInside4cld', 'centerInside4cld', 'swap', 'orange'),
    bill('stockApplyBill4cld', 'stockApplyBill4cld', 'request', 'blue'),
    {
      auth: 'itemSearch4cld',
      label: '品项查询',
      path: '/itemSearch4cld',
      iconSrc: 'search',
      tone: 'violet',
    },
    bill('unifyReturnBill4cld', 'unifyReturnBill4cld', 'return', 'green'),
  ],
  j4: [
    ordering('shopOrderBill', 'shopOrder', 'cart', { defaultCreatePath: '/createShopOrder' }),
    receiving('distributionInBill', 'unifyOrder', 'truck', { alias: 'unifyOrder' }),
    receiving('shopDirectInBill', 'sendOrder', 'direct', { alias: 'sendOrder' }),
    receiving('shopStraightInBill', 'directOrder', 'through'),
    ordering('shopMoveApplyBill', 'moveOrder', 'swap', { alias: 'moveOrder' }),
    stock('shopCheckBill', 'checkBill', 'count', { alias: 'checkBill' }),
    receiving('shopDirectRtnBill', 'sendReturnOrder', 'return', { alias: 'sendReturnOrder' }),
    receiving('shopStockInBill', 'stockInBill', 'in', { alias: 'stockInBill' }),
    ordering('stockApplyBill', 'stockApply', 'request'),
    ordering('stockApplySend', 'stockApplySend', 'dispatch'),
    ordering('shopOrderSend', 'shopOrderSend', 'dispatch'),
    issuing('shopMoveOutBill', 'shopMoveOut', 'swap'),
    receiving('shopMoveInBill', 'shopMoveIn', 'swap'),
    issuing('distributionOutBill', 'uniformDistributionOut', 'truck', { alias: 'uniformDistributionOut' }),
    issuing('otherOutBill', 'otherOut', 'out'),
    ordering('stockOrderBill', 'stockOrder', 'cart'),
    issuing('departmentReceiveBill', 'departmentReceive', 'person'),
    issuing('salesOutBill', 'salesOut', 'sale'),
    issuing('breakBill', 'breakBill', 'loss'),
    issuing('insideMoveBill', 'insideMoveBill', 'house'),
    receiving('uniformDistributionRtnBill', 'uniformDistributionRtnBill', 'return'),
    stock('foodSamplBill', 'foodSamples', 'bowl', { moduleType: 'foodSafe' }),
    stock('carBill', 'carBill', 'pot'),
    receiving('shopStraightRtnBill', 'shopStraightRtnBill', 'return'),
    stock('foodReckonBill', 'foodReckonBill', 'forecast'),
    receiving('shopReturnBill', 'shopReturnBill', 'return'),
    ordering('directOrderBill', 'directOrderBill', 'direct'),
    ordering('shopStraightOrderBill', 'shopStraightOrderBill', 'through'),
    stock('stockQuotation', 'stockQuotation', 'price'),
    stock('stockPriceParity', 'stockPriceParity', 'scales'),
  ],
}

export interface TodoModule extends Picture {
  /** As the server's to-dos name their group. */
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

/** The create screen that the main frame's middle tab opens, and the right that it takes. */
export const getDefaultCreate = (appType?: AppType) =>
  getManageModule(appType).flatMap(({ defaultCreatePath: path, auth }) =>
    path ? [{ path, auth: `${auth}.add` as const }] : [],
  )[0]

/** The groups of the to-dos; a cloud server has none. */
export const getTodoModule = (appType: AppType = $qyUtils.getAppType()): readonly TodoModule[] =>
  appType === 'j4' ? todoModules : []

export type Tile = ModuleRecord & { disabled: boolean }

/** On-premises servers show what the user may open, cloud servers grey the rest. */
export const toTiles = (records: readonly ModuleRecord[]): Tile[] =>
  records
    .map((module) => ({ ...module, disabled: !$qyAuth(module.auth) }))
    .filter(({ disabled }) => !disabled || $qyUtils.appTypeIs('cld'))

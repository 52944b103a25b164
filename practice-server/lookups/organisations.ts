import {
  areas,
  centre,
  counters,
  departments,
  organisations,
  stores,
  warehouses,
} from '../data/organisations'
import { named, type Warehouse } from '../data/records'
import { list } from '../lookup'
import type { Call, Route } from '../route'

const user = '/accounts/:account/users/:user'

const byKind = ({ fields }: Call) =>
  organisations.filter(
    ({ orgFlag, shopAreaId }) =>
      String(fields.orgFlag ?? orgFlag) === String(orgFlag) && (fields.shoparea || shopAreaId) === shopAreaId,
  )

/** Seafood is only stored in freezers. */
const keeps = ({ name }: Warehouse, goodsId: unknown) => !/^g3/.test(String(goodsId)) || name.includes('冻')

/**
 * Returns the warehouses of the organisation in the filter, or else in the path; only those
 * that store the given goods.
 */
const housesOf = ({ fields, params }: Call) => {
  const owner = fields.shopId || fields.pid || fields.sId || params.account
  return warehouses.filter((house) => house.shopId === owner && keeps(house, fields.goodsId))
}

/** Users belong to one centre, or to two if the parameter `centres` is 2. */
const centresOf = ({ world }: Call) =>
  world.systemParams.centres === 2 ? [centre, named('c02', '城西配送中心')] : [centre]

export const routes: Route[] = [
  list(`${user}/shops`, 'shops', byKind),
  list(`${user}/shops`, 'shops', centresOf, { m: 'getRdcByUserHouse' }),
  list(`${user}/shops`, 'shops', centresOf, { m: 'getListCenter4ShopOrderSend' }),
  list(`${user}/shops`, 'shops', [...organisations, ...counters], { m: 'list4ShopOtherOrderBill4Edit' }),
  list(`${user}/inshopDefault`, 'shops', ({ account }) =>
    organisations.filter(({ id }) => id === account.shopId),
  ),
  list(`${user}/shop`, 'shops', byKind),
  list(`${user}/shop`, 'shops', stores, { m: 'getShopListByHouse' }),
  list(`${user}/enableshop`, 'shops', organisations),
  list(`${user}/organs`, 'shops', organisations),
  list(`${user}/shopType`, 'shops', [named('y1', '直营店'), named('y2', '加盟店')]),
  list(`${user}/shopsByRdc`, 'shops', stores),
  list(`${user}/rdcs`, 'shops', [centre]),
  list(`${user}/houses`, 'shops', housesOf),
  list(`${user}/shoparea`, 'shopareaData', areas),
  // One store has a single department.
  list(`${user}/department/report`, 'departmentDTOData', ({ fields }) =>
    fields.id === 's03' ? departments.slice(0, 1) : departments,
  ),
]

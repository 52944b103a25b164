/*
 * Holds the fixed places of the practice data: stores, the centre, counters, their warehouses, and
 * departments. A warehouse points to its owner by `shopId`, and other code joins the two lists on
 * that id.
 */
import { named, type Organisation, type Warehouse } from './records'

export const areas = [named('a1', '城南片区'), named('a2', '城北片区')]

export const centre: Organisation = {
  id: 'c01',
  name: '城东配送中心',
  code: 'PS01',
  orgFlag: 1,
  organType: 1,
  shopAreaId: 'a1',
}

const store = (id: string, name: string, code: string, shopAreaId: string): Organisation => ({
  id,
  name,
  code,
  orgFlag: 0,
  organType: 0,
  shopAreaId,
})

/**
 * The order matters: the first store is the one that `centreGoods.ts` takes as its `store`.
 */
export const stores = [
  store('s01', '梧桐路店', 'MD01', 'a1'),
  store('s02', '河滨广场店', 'MD02', 'a1'),
  store('s03', '大学城店', 'MD03', 'a2'),
  store('s04', '北站店', 'MD04', 'a2'),
]

/**
 * The counters are left out, so a lookup here for the owner of warehouse "k01h1" finds nothing.
 */
export const organisations = [...stores, centre]

/** Outlets without a kitchen: the first has one warehouse, the second none. */
export const counters = [store('k01', '地铁口外卖点', 'WM01', 'a1'), store('k02', '市集摊位', 'WM02', 'a1')]

const house = (id: string, name: string, pinYin: string, shopId: string): Warehouse => ({
  id,
  name,
  code: id.toUpperCase(),
  pinYin,
  shopId,
})

/**
 * Four stores with three warehouses each, one for a counter and three for the centre make 16.
 * "c01h1" must stay the centre's first, because centre lines use it by default.
 */
export const warehouses = [
  ...stores.flatMap(({ id }) => [
    house(`${id}h1`, '厨房库', 'CFK', id),
    house(`${id}h2`, '冷冻库', 'LDK', id),
    house(`${id}h3`, '干货库', 'GHK', id),
  ]),
  house('k01h1', '外卖点冰柜', 'WMDBG', 'k01'),
  house('c01h1', '蔬菜库', 'SCK', centre.id),
  house('c01h2', '冻品库', 'DPK', centre.id),
  house('c01h3', '干调库', 'GTK', centre.id),
]

export const departments = [
  named('d1', '热菜部'),
  named('d2', '凉菜部'),
  named('d3', '面点部'),
  named('d4', '吧台'),
]

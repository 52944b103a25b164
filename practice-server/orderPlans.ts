import { stores, warehouses } from './data/organisations'
import { named, type Named } from './data/records'
import { orderPlans } from './data/terms'
import { billLine } from './pickLines'
import type { Call } from './route'
import type { Fields } from './types'
import { newId, type World } from './world'

/** The goods of each plan, with their warehouses. */
const goodsOfPlan: Record<string, [code: string, house: string][]> = {
  o1: [
    ['1101', '厨房库'],
    ['1102', '厨房库'],
    ['1104', '厨房库'],
  ],
  // Potatoes are in both plans.
  o2: [
    ['1101', '厨房库'],
    ['4001', '干货库'],
    ['4101', '干货库'],
  ],
}

/**
 * Returns the plans of an organisation: the first store has predefined ones, and all
 * have those that users saved.
 */
export const plansOf = ({ world, params }: Call): Named[] => [
  ...(params.account === stores[0]?.id ? orderPlans : []),
  ...(world.plans[params.account ?? ''] ?? []),
]

export function addPlan(world: World, shopId: string, name: string): void {
  world.plans[shopId] = [...(world.plans[shopId] ?? []), named(newId(world, 'plan'), name)]
}

/**
 * Returns the lines of the chosen plans, without goods that the bill already has.
 * Potatoes must always be ordered.
 */
export function linesOfPlans({ fields, params }: Call): Fields[] {
  const held = String(fields.delIds ?? '').split(',')
  return String(fields.oftenOrderIds ?? '')
    .split(',')
    .flatMap((id) => goodsOfPlan[id] ?? [])
    .flatMap(([code, name]) => {
      const houseDTO = warehouses.find((house) => house.shopId === params.account && house.name === name)
      const line = billLine(code, { houseDTO, busUnitAmount: 0 })
      if (held.includes(`${houseDTO?.id}${(line.goodsDTO as Fields).id}`)) return []
      return [code === '1101' ? { ...line, must: true, busUnitAmount: 5 } : line]
    })
}

/*
 * Collects the bill resources and routes that the modules in `bills/` export, and reads stored
 * bills across all those resources. The glob is eager, so both lists are complete once this module
 * has loaded.
 */
import type { BillResource } from './bill'
import { billsOf } from './billStore'
import type { Route } from './route'
import type { Bill } from './types'
import type { World } from './world'

/** Every file in `bills/` is loaded automatically. */
const files = Object.values(
  import.meta.glob<{ bills?: BillResource[]; routes?: Route[] }>(['./bills/*.ts', '!**/*.test.ts'], {
    eager: true,
  }),
)

/**
 * A module without `bills` adds nothing here.
 */
export const billResources = files.flatMap(({ bills = [] }) => bills)
export const familyRoutes = files.flatMap(({ routes = [] }) => routes)

/** Returns all stored bills with their families. */
export const storedBills = (
  world: World,
  resources = billResources,
): { resource: BillResource; bill: Bill }[] =>
  resources.flatMap((resource) => billsOf(world, resource).map((bill) => ({ resource, bill })))

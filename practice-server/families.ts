import type { BillResource } from './bill'
import type { Route } from './route'

/** Every file in `bills/` takes part by being there. */
const files = Object.values(
  import.meta.glob<{ bills?: BillResource[]; routes?: Route[] }>(['./bills/*.ts', '!**/*.test.ts'], {
    eager: true,
  }),
)

export const billResources = files.flatMap(({ bills = [] }) => bills)
export const familyRoutes = files.flatMap(({ routes = [] }) => routes)

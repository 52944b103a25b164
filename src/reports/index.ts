import type { ReportId } from '@/core/pure/reportCatalogue'
import { cb070 } from './cb070'
import { centreBalance } from './centreBalance'
import { centreSorting } from './centreSorting'
import type { ReportDefinition } from './definition'
import { dp080 } from './dp080'
import { dp090 } from './dp090'
import { kc010 } from './kc010'
import { kc011 } from './kc011'
import { mdgl012 } from './mdgl012'
import { storeOrders } from './storeOrders'

export const reports: Record<ReportId, ReportDefinition> = {
  kc010,
  kc011,
  dp090,
  cb070,
  dp080,
  mdgl010: storeOrders('mdgl010'),
  mdgl011: storeOrders('mdgl011'),
  mdgl012,
  ZXKC_100010: centreBalance,
  LSPS_100070: centreSorting,
}

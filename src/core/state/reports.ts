import { reportCatalogue, type ReportRecord } from '@/core/pure/reportCatalogue'
import { deepCopy } from '@/core/pure/records'
import { store } from './store'

interface ReportOverride {
  id: string
  /** Matches the address of the current server. */
  address: RegExp
  report: (Partial<ReportRecord> & Pick<ReportRecord, 'id'>)[]
}

const nowhere = '(?!)'

/** Differences of single servers; the build sets their addresses. */
const reportFormOverrides: ReportOverride[] = [
  {
    id: 'LARCH',
    address: new RegExp(import.meta.env.VITE_LARCH_ADDRESS || nowhere),
    report: [{ id: 'dp090', label: '采购中心库存价格查询表' }],
  },
]

/** Returns the reports as the current server shows them: copies, so that screens may set `visible`. */
export function getreportFormModule(): ReportRecord[] {
  const overrides = reportFormOverrides.find(({ address }) => address.test(store.netAddressX))?.report
  return deepCopy(reportCatalogue).map((record) => ({
    ...record,
    visible: false,
    ...overrides?.find(({ id }) => id === record.id),
  }))
}

export function getReportFormConfig(reportId: string): ReportRecord | undefined {
  return getreportFormModule().find(({ id }) => id === reportId)
}

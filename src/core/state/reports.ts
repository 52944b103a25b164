import { reportCatalogue, type ReportRecord } from '@/core/pure/reportCatalogue'
import { deepCopy } from '@/core/pure/records'
import { store } from './store'

interface ReportOverride {
  id: string
  /** Tested against the address of the server in use. */
  address: RegExp
  report: (Partial<ReportRecord> & Pick<ReportRecord, 'id'>)[]
}

const nowhere = '(?!)'

/** What single servers show differently; the addresses are given to the build. */
const reportFormOverrides: ReportOverride[] = [
  {
    id: 'LARCH',
    address: new RegExp(import.meta.env.VITE_LARCH_ADDRESS || nowhere),
    report: [{ id: 'dp090', label: '采购中心库存价格查询表' }],
  },
]

/** The reports as the server in use shows them: a copy, so a screen may mark the visible ones. */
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

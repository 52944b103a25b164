import { setDateTime } from '@/core/pure/dates'
import { getReportFormConfig } from '@/core/state/reports'
import { refuse } from '@/bill-common/refuse'
import { callApi, $qyHttp, userUrl } from '@/server'
import type { ReportColumn, ReportRow } from './columns'
import type { Fields, Filter } from './definition'

/** A named set of columns that the server stores for a report. */
export interface Plan {
  id?: string | number
  name?: string
}

/** The requests of a report. Responses other than lists count as empty. */
export interface ReportSource {
  /** Only for reports whose plans aren't part of the user's permissions. */
  plans?(): Promise<Plan[] | undefined>
  columns(plan: Plan | undefined, filter: Partial<Filter>): Promise<ReportColumn[] | undefined>
  rows(
    body: Fields,
    request: { filter: Partial<Filter>; signal: AbortSignal },
  ): Promise<ReportRow[] | undefined>
}

export const plainSource = (reportId: string): ReportSource => ({
  columns: (plan) => callApi<ReportColumn[]>('reportForm.getPlanDetail', { schemeId: plan?.id }),
  rows: (body, { signal }) =>
    callApi('reportForm.getReportData', body, reportId, getReportFormConfig(reportId)?.responseKey ?? '', {
      signal,
    }),
})

/** Loads columns that depend on more than the plan. */
export async function listedColumns(query: Fields): Promise<ReportColumn[] | undefined> {
  const answer = await $qyHttp.requestGet<{ reportSchemeRowData?: ReportColumn[] }>({
    url: userUrl('/report/mdgllist'),
    data: query,
  })
  return answer.reportSchemeRowData
}

/** Timestamps arrive in milliseconds, as text from old servers; they may be missing. */
const withTimeText = (row: ReportRow): ReportRow => ({
  ...row,
  makeTime: row.makeTime ? setDateTime(String(row.makeTime)) : '',
})

export const cloudSource = (reportId: string): ReportSource => ({
  plans: () => callApi<Plan[]>('reportForm.get4CldPlanList', reportId),
  async columns(plan) {
    if (plan?.id) return callApi<ReportColumn[]>('reportForm.get4CldPlanDetail', plan.id, reportId)
    return refuse('没有可用的报表方案', 'fail')
  },
  async rows(body, { signal }) {
    const rows = await callApi('reportForm.get4CldReportData', body, reportId, { signal })
    return Array.isArray(rows) ? rows.map(withTimeText) : []
  },
})

import { setDateTime } from '@/core/pure/dates'
import { endWithoutResult } from '@/core/pure/never'
import { getReportFormConfig } from '@/core/state/reports'
import { $qyApi, $qyHttp, userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import type { ReportColumn, ReportRow } from './columns'
import type { Fields, Filter } from './definition'

/** A named set of columns that the server keeps for a report. */
export interface Plan {
  id?: string | number
  name?: string
}

/** Where a report comes from. Whatever is no list counts as an empty one. */
export interface ReportSource {
  /** Only for reports whose plans do not come with the user's permissions. */
  plans?(): PromiseLike<Plan[] | undefined>
  columns(plan: Plan | undefined, filter: Partial<Filter>): PromiseLike<ReportColumn[] | undefined>
  rows(
    body: Fields,
    request: { filter: Partial<Filter>; signal: AbortSignal },
  ): PromiseLike<ReportRow[] | undefined>
}

export const plainSource = (reportId: string): ReportSource => ({
  columns: (plan) => $qyApi('reportForm.getPlanDetail')<ReportColumn[]>({ schemeId: plan?.id }),
  rows: (body, { signal }) =>
    $qyApi('reportForm.getReportData')(
      body,
      reportId,
      getReportFormConfig(reportId)?.responseKey ?? '',
      signal,
    ),
})

/** Columns that depend on more than a plan. */
export async function listedColumns(query: Fields): Promise<ReportColumn[] | undefined> {
  const answer = await $qyHttp.requestGet<{ reportSchemeRowData?: ReportColumn[] }>({
    url: userUrl('/report/mdgllist'),
    data: query,
  })
  return answer.reportSchemeRowData
}

/** The server gives times in milliseconds, old ones as text; a row without one stays empty. */
const withTimeText = (row: ReportRow): ReportRow => ({
  ...row,
  makeTime: row.makeTime ? setDateTime(String(row.makeTime)) : '',
})

export const cloudSource = (reportId: string): ReportSource => ({
  plans: () => $qyApi('reportForm.get4CldPlanList')<Plan[]>(reportId),
  async columns(plan) {
    if (plan?.id) return $qyApi('reportForm.get4CldPlanDetail')<ReportColumn[]>(plan.id, reportId)
    void $qyToast.fail('没有可用的报表方案')
    return endWithoutResult()
  },
  async rows(body, { signal }) {
    const rows = await $qyApi('reportForm.get4CldReportData')(body, reportId, signal)
    return Array.isArray(rows) ? rows.map(withTimeText) : []
  },
})

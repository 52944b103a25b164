import type { Row } from '@/bill-common/rows/rows'
import type { Chosen } from './choices'
import type { ReportSource } from './sources'

export type Fields = Record<string, unknown>

/** What a report is filtered by: entries chosen from lists, and all other values. */
export type Filter<Pair extends string = string, Values extends object = Fields> = Record<Pair, Chosen> &
  Values

/** The filter of a definition, whose fields are known from `pairs` and `values` alone. */
type Given<Pair extends string, Values extends object> = Filter<NoInfer<Pair>, NoInfer<Values>>

/**
 * One report of the report centre. How its columns look stands in the report catalogue; what it asks for,
 * and what it may be filtered by, stands here. The names on the wire differ from report to report.
 */
export interface ReportDefinition<Pair extends string = string, Values extends object = Fields> {
  source: ReportSource
  /** The entries of the filter, each as a reset leaves it. They show what was confirmed last. */
  pairs: Record<Pair, Chosen>
  /** The other values of the filter. They show what was entered last, confirmed or not. */
  values?(): Values
  rows: readonly Row<Given<Pair, Values>>[]
  /** What a reset leaves alone. */
  keptOnReset?: readonly string[]
  /** What a reset fills in again, such as the user's own organisation. */
  refill?(confirmed: Partial<Given<Pair, Values>>): Partial<Given<Pair, Values>>
  /** Says why the filter cannot be confirmed. */
  refusal?(filter: Given<Pair, Values>): string | false | undefined
  /** A refused filter still counts as the one confirmed last. */
  keepsRefused?: boolean
  /** The body of the data request. */
  body(filter: Given<Pair, Values>): Fields

  /**
   * Fills in the filter that the report opens with. With a body it loads at once, without one only after
   * a filter was confirmed. A report that lacks the function asks for nothing when it opens.
   */
  start?(filter: Partial<Given<Pair, Values>>): Fields | void | Promise<Fields | void>
  /** The server decides on the columns anew for each filter; the user has no choice of them. */
  columnsByFilter?: boolean
  /** The user cannot change the plan. */
  hasOnePlan?: boolean
  /** The columns that the user may freeze. */
  frozenChoices?: readonly Chosen[]
  /** The column that is frozen whenever it is shown. */
  frozenColumn?: string
}

export function defineReport<Pair extends string, Values extends object = Fields>(
  definition: ReportDefinition<Pair, Values>,
): ReportDefinition {
  return definition as unknown as ReportDefinition
}

import type { Row } from '@/ui/rows/rows'
import type { Chosen } from './choices'
import type { ReportSource } from './sources'

export type Fields = Record<string, unknown>

/** A report's filter: entries chosen from lists (`Pair`), and all other values. */
export type Filter<Pair extends string = string, Values extends object = Fields> = Record<Pair, Chosen> &
  Values

/** The filter type of a definition; TypeScript infers its fields from `pairs` and `values` alone. */
type Given<Pair extends string, Values extends object> = Filter<NoInfer<Pair>, NoInfer<Values>>

/**
 * Describes one report: its requests and its filter. Request fields have different names from report to
 * report. The formats of the columns are in the report catalogue.
 */
export interface ReportDefinition<Pair extends string = string, Values extends object = Fields> {
  source: ReportSource
  /** The entries of the filter with their values after a reset. The form shows the last confirmed ones. */
  pairs: Record<Pair, Chosen>
  /** The other values of the filter. The form shows the last entered ones, confirmed or not. */
  values?(): Values
  rows: readonly Row<Given<Pair, Values>>[]
  /** Fields that a reset doesn't change. */
  keptOnReset?: readonly string[]
  /** Fields that a reset fills in again, such as the user's own organisation. */
  refill?(confirmed: Partial<Given<Pair, Values>>): Partial<Given<Pair, Values>>
  /** Returns the reason why the filter can't be confirmed, if there is one. */
  refusal?(filter: Given<Pair, Values>): string | false | undefined
  /** A refused filter is kept as if it had been confirmed. */
  keepsRefused?: boolean
  /** The body of the data request. */
  body(filter: Given<Pair, Values>): Fields

  /**
   * Fills in the filter when the report opens. If it returns a body, the report loads at once, otherwise
   * after the user has confirmed a filter. Without this function, opening the report sends no request.
   */
  start?(filter: Partial<Given<Pair, Values>>): Fields | void | Promise<Fields | void>
  /** The server chooses the columns for each filter, so the user can't. */
  columnsByFilter?: boolean
  /** The user can't change the plan. */
  hasOnePlan?: boolean
  /** The columns that the user may freeze. */
  frozenChoices?: readonly Chosen[]
  /** The column to freeze, if it is visible. */
  frozenColumn?: string
}

export function defineReport<Pair extends string, Values extends object = Fields>(
  definition: ReportDefinition<Pair, Values>,
): ReportDefinition {
  return definition as unknown as ReportDefinition
}

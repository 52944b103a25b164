import { readNumber } from '@/core/pure/numbers'
import { liveLines, type BillLine } from '../../lines'
import { round } from '../../round'

/** Returns the text above a bill's lines with their total cost, without tax. */
export const netTotal = <Field extends string>(
  lines: readonly (BillLine & Partial<Record<Field, number | string | null>>)[],
  field: Field,
): string => `非税金额：${round(liveLines(lines).reduce((sum, line) => sum + readNumber(line[field]), 0))}`

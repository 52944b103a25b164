import { toFixedZPX } from './numbers'

interface ReportTable {
  columns: readonly { property?: string }[]
  data: readonly object[]
}

/** Returns the sum row of a report, one text per column. */
export function reportSumAddUnitFunc(
  { columns, data }: ReportTable,
  moneyProperties: readonly string[],
): string[] {
  return columns.map(({ property = '' }, index) => {
    if (index === 0) return '合计'
    const numbers = data
      .map((row) => Number((row as Record<string, unknown>)[property]))
      .filter((number) => !Number.isNaN(number))
    if (numbers.length === 0) return ''
    const sum = numbers.reduce((total, number) => total + number, 0)
    return moneyProperties.includes(property) ? `${toFixedZPX(sum, 2)} 元` : toFixedZPX(sum, 2, false)
  })
}

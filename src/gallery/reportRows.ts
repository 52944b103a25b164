/** Rows of a large report, for the report table and for the plain list that benchmarks compare it with. */
export const reportColumns = Array.from({ length: 30 }, (_, index) => ({
  prop: `c${index}`,
  label: index ? `数量${index}` : '品项名称',
}))

export const makeReportRows = (count = 50_000): Record<string, unknown>[] =>
  Array.from({ length: count }, (_, row) =>
    Object.fromEntries(
      reportColumns.map(({ prop }, index) => [prop, index ? (row * index) / 8 : `品项 ${row}`]),
    ),
  )

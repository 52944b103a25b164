import type { DistributionLine } from './record'

/** Lines by their receiving warehouse, then by the sending one, each in the order in which it is first met. */
export function byPlaces<Line extends Pick<DistributionLine, 'outHouseDTO' | 'shopHouseDTO'>>(
  lines: readonly Line[],
): Line[] {
  const into = lines.map(({ shopHouseDTO }) => shopHouseDTO?.id)
  const out = lines.map(({ outHouseDTO }) => outHouseDTO?.id)
  return [...lines].sort(
    (one, other) =>
      into.indexOf(one.shopHouseDTO?.id) - into.indexOf(other.shopHouseDTO?.id) ||
      out.indexOf(one.outHouseDTO?.id) - out.indexOf(other.outHouseDTO?.id),
  )
}

import type { HousePair } from '../lines'

/**
 * For lines that go from one warehouse to another: by the receiving one, then by the sending one, each in the
 * order in which it is first met.
 */
export function byPairs<Line>(lines: readonly Line[], pairOf: (line: Line) => HousePair): Line[] {
  const placed = lines.map((line) => ({ line, pair: pairOf(line) }))
  const into = placed.map(({ pair }) => pair.into.id)
  const out = placed.map(({ pair }) => pair.out.id)
  return placed
    .sort(
      (one, other) =>
        into.indexOf(one.pair.into.id) - into.indexOf(other.pair.into.id) ||
        out.indexOf(one.pair.out.id) - out.indexOf(other.pair.out.id),
    )
    .map(({ line }) => line)
}

interface ExpectedLine {
  /** The goods were expected and have not come. */
  shortageFlag?: boolean
}

/** For a cell: goods that were marked as missing have arrived while they have an amount. */
export function useShortageMarks() {
  const arrived = new WeakSet<ExpectedLine>()

  return (line: ExpectedLine, amount: unknown): void => {
    const isZero = amount !== '' && Number(amount) === 0
    if (!isZero && line.shortageFlag) arrived.add(line)
    if (arrived.has(line)) line.shortageFlag = isZero
  }
}

interface ExpectedLine {
  /** The goods were expected, but haven't arrived. */
  shortageFlag?: boolean
}

/** Returns a function for a cell: missing goods lose their mark when they get an amount, and get it back at 0. */
export function useShortageMarks() {
  const arrived = new WeakSet<ExpectedLine>()

  return (line: ExpectedLine, amount: unknown): void => {
    const isZero = amount !== '' && Number(amount) === 0
    if (!isZero && line.shortageFlag) arrived.add(line)
    if (arrived.has(line)) line.shortageFlag = isZero
  }
}

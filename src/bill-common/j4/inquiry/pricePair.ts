import { beside } from '@/core/pure/beside'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import type { BillLine } from '../../lines'
import { round } from '../../round'

/** Where a line holds a price without tax, the same price with tax, and the rate between them, a fraction. */
export interface PriceFields<Line> {
  net: keyof Line & string
  gross: keyof Line & string
  rate: keyof Line & string
}

/** Prices before they were scaled, by `times` since then. */
interface Unscaled {
  net: unknown
  gross: unknown
  times: number
}

const noMoney = { inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 }

/** The two prices follow one another. The rate may come as a text, also as an empty one. */
export function pricePair<Line extends BillLine>({ net, gross, rate }: PriceFields<Line>) {
  const factor = (line: Line) => 1 + readNumber(line[rate])
  const set = (line: Line, field: string, figure: number) => Object.assign(line, { [field]: round(figure) })
  const unscaled = beside<Unscaled>(gross, (line) => [net, gross, rate].map((field) => (line as Line)[field]))

  function followNet(line: Line): void {
    set(line, net, readNumber(line[net]))
    set(line, gross, readNumber(line[net]) * factor(line))
  }
  function followGross(line: Line): void {
    set(line, gross, readNumber(line[gross]))
    set(line, net, readNumber(line[gross]) / factor(line))
  }

  /** What is given away has no money, and its prices are left as they are typed. */
  const unlessGift = (follow: (line: Line) => unknown) => (line: Line) =>
    line.giftFlag ? Object.assign(line, noMoney) : follow(line)

  return {
    followNet,
    followGross,
    typeNet: unlessGift(followNet),
    typeGross: unlessGift(followGross),

    /** The price with tax holds. */
    changeRate(line: Line, tax: number): void {
      Object.assign(line, { [rate]: tax })
      followGross(line)
    },

    /** Both prices are those of another unit now, which holds `times` the one before. Taken back, they return. */
    scale(line: Line, times: number): void {
      const before = unscaled.read(line) ?? { net: line[net], gross: line[gross], times: 1 }
      const since = before.times * times
      const exact = readNumber(before.gross) * since
      set(line, gross, exact)
      set(line, net, exact / factor(line))
      if (dropNoise(since) === 1) Object.assign(line, { [net]: before.net, [gross]: before.gross })
      unscaled.write(line, { ...before, times: since })
    },
  }
}

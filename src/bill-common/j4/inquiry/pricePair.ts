import { hiddenValue } from '@/core/pure/hiddenValue'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import type { BillLine } from '../../lines'
import { round } from '../../round'

/** The fields of a price without tax, the same price with tax, and the tax rate, which is a fraction. */
export interface PriceFields<Line> {
  net: keyof Line & string
  gross: keyof Line & string
  rate: keyof Line & string
}

/** The prices before any change of unit, and the factor (`times`) since then. */
interface Unscaled {
  net: unknown
  gross: unknown
  times: number
}

const noMoney = { inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 }

/** Keeps the prices with and without tax in step. The rate may be a text, even an empty one. */
export function pricePair<Line extends BillLine>({ net, gross, rate }: PriceFields<Line>) {
  const factor = (line: Line) => 1 + readNumber(line[rate])
  const set = (line: Line, field: string, figure: number) => Object.assign(line, { [field]: round(figure) })
  const unscaled = hiddenValue<Unscaled>(gross, (line) =>
    [net, gross, rate].map((field) => (line as Line)[field]),
  )

  function followNet(line: Line): void {
    set(line, net, readNumber(line[net]))
    set(line, gross, readNumber(line[net]) * factor(line))
  }
  function followGross(line: Line): void {
    set(line, gross, readNumber(line[gross]))
    set(line, net, readNumber(line[gross]) / factor(line))
  }

  /** A gift has no money, and its prices stay as they are typed. */
  const unlessGift = (follow: (line: Line) => unknown) => (line: Line) =>
    line.giftFlag ? Object.assign(line, noMoney) : follow(line)

  return {
    followNet,
    followGross,
    typeNet: unlessGift(followNet),
    typeGross: unlessGift(followGross),

    /** Sets the tax rate. The price with tax stays. */
    changeRate(line: Line, tax: number): void {
      Object.assign(line, { [rate]: tax })
      followGross(line)
    },

    /** Converts both prices to a unit that holds `times` the former one. Going back restores them exactly. */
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

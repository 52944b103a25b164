import { hiddenValue } from './hiddenValue'
import { countValueOf } from './countValue'
import { forgetExact, readExact, writeExact } from './exact'
import { divide, isEqualNumberString, readNumber, toFixedParseNumber, unitFactor } from './numbers'

/** Maps each figure that a calculator works with to the line field that holds it in a bill. */
export interface LineRoles {
  amount: string
  price?: string
  priceWithTax?: string
  /** The total without tax; the next field is the same total without freight. */
  sumPrice?: string
  sumNoTransPrice?: string
  sumPriceWithTax?: string
  sumNoTransPriceWithTax?: string
  taxes?: string
  taxMoney?: string
  /** The planned amount, in the line's unit. */
  inBusPlanAmount?: string
}

const outBound: LineRoles = {
  amount: 'busUnitOutAmount',
  price: 'price',
  sumPrice: 'outMoney',
  priceWithTax: 'taxPrice',
  sumPriceWithTax: 'outMoneyWithTax',
  taxes: 'tax',
  taxMoney: 'taxOutMoney',
}

const inBound: LineRoles = {
  amount: 'busUnitInAmount',
  price: 'price',
  sumPrice: 'inMoney',
  priceWithTax: 'taxPrice',
  sumPriceWithTax: 'inMoneyWithTax',
  taxes: 'tax',
  taxMoney: 'taxInMoney',
}

const inBoundWithFreight: LineRoles = {
  ...inBound,
  sumNoTransPrice: 'noTransMoney',
  sumNoTransPriceWithTax: 'noTransInTaxesMoney',
}

const lineRoles = {
  distributionOutBill4cld: outBound,
  salesOutBill4cld: outBound,
  stockOrderBill4cld: inBound,
  stockInBill4cld: { ...inBoundWithFreight, inBusPlanAmount: 'inBusPlanAmount' },
  centerCheckBill4cld: { amount: 'busFactAmount1' },
  centerInside4cld: inBound,
  stockApplyBill4cld: inBoundWithFreight,
} satisfies Record<string, LineRoles>

export type CloudLineBill = keyof typeof lineRoles

/** "inTaxes": the rate applies to the total with tax; "outTaxes": to the total without it. */
export type TaxMode = 'inTaxes' | 'outTaxes'

export interface LineUnit {
  /** The unit's factor to the goods' base unit. */
  value?: unknown
}

/** Fields that have the same name in every bill. */
export interface CloudLine {
  unitDTO?: LineUnit | null
  goodsDTO?: { countValue?: unknown } | null
  giftFlag?: unknown
}

export interface Decimals {
  money: number
  amount: number
}

/** A line's figures as they were before the user changed its unit. */
interface FiguresInUnit {
  unit: LineUnit | null | undefined
  figures: Record<string, { shown: unknown; exact: number }>
}

function rolesOf(bill: CloudLineBill): LineRoles {
  const roles: LineRoles | undefined = lineRoles[bill]
  if (!roles) throw new Error(`no line fields are known for "${bill}"`)
  return roles
}

/**
 * Keeps amount, prices, totals and tax of a bill's lines consistent: call the operation named after
 * the field that was edited. Changes the line in place, but never the edited field itself, which
 * may hold half-typed text.
 */
export function cloudLineCalculator(bill: CloudLineBill, decimals: () => Decimals) {
  const roles = rolesOf(bill)
  const withFreight = roles.sumNoTransPrice !== undefined

  const { amount: amountField, ...others } = roles
  const figureFields = Object.values(others)
  const terms = hiddenValue<FiguresInUnit>('terms', (row) => {
    const line = row as CloudLine & Record<string, unknown>
    return [line.unitDTO?.value, line[amountField], ...figureFields.map((field) => line[field])]
  })

  /** The price or total that the user has typed, and from which the line's other figures were derived. */
  const typed = hiddenValue<keyof LineRoles>('typed', (row) =>
    figureFields.map((field) => (row as Record<string, unknown>)[field]),
  )
  const isPrice = (role: keyof LineRoles) => role === 'price' || role === 'priceWithTax'

  /** The figures and the amount of a gift from before it became one. */
  const unpaid = hiddenValue<(FiguresInUnit & { amount: number }) | undefined>('unpaid', () => [])

  const money = (value: unknown) => toFixedParseNumber(value, decimals().money)
  const amount = (value: unknown) => toFixedParseNumber(value, decimals().amount)

  function read(row: object, role: keyof LineRoles): number {
    const field = roles[role]
    return field === undefined ? 0 : readExact(row, field)
  }

  /** Skips roles that the bill doesn't have and values that are undefined. */
  function write(
    row: object,
    values: Partial<Record<keyof LineRoles, number | undefined>>,
    keepsExact = false,
  ): void {
    for (const [role, field] of Object.entries(roles)) {
      const value = values[role as keyof LineRoles]
      if (value === undefined) continue
      writeExact(row, field, value, role === 'inBusPlanAmount' ? amount : money)
      if (!keepsExact) forgetExact(row, field)
    }
  }

  const figuresOf = (row: object): FiguresInUnit['figures'] =>
    Object.fromEntries(
      figureFields.map((field) => [
        field,
        { shown: (row as Record<string, unknown>)[field], exact: readExact(row, field) },
      ]),
    )

  function rateOf(row: object): number {
    const rate = read(row, 'taxes')
    return rate < 1 ? rate : rate / 100
  }

  function withTax(row: object, value: number, mode?: TaxMode): number {
    const rate = rateOf(row)
    return mode === 'inTaxes' ? value / (1 - rate) : value * (1 + rate)
  }

  const addTax = (row: object, value: number, mode?: TaxMode) => money(withTax(row, value, mode))

  function removeTax(row: object, value: number, mode?: TaxMode): number {
    const rate = rateOf(row)
    return money(mode === 'inTaxes' ? value * (1 - rate) : value / (1 + rate))
  }

  /** Returns the unrounded price for a total; undefined at the amount 0. */
  const priceFrom = (row: object, sum: number) => divide(sum, read(row, 'amount'))

  const net = (value: number) => ({ sumPrice: value, sumNoTransPrice: value })
  const gross = (value: number) => ({ sumPriceWithTax: value, sumNoTransPriceWithTax: value })

  function changeTaxes(row: object, mode?: TaxMode): void {
    const sum = read(row, 'sumPrice')
    const sumWithTax = addTax(row, sum, mode)
    write(row, {
      ...gross(sumWithTax),
      priceWithTax: priceFrom(row, sumWithTax) ?? addTax(row, read(row, 'price'), mode),
      taxMoney: money(sumWithTax - sum),
    })
  }

  function restore(row: object, figures: FiguresInUnit['figures']): void {
    for (const [field, { shown, exact }] of Object.entries(figures)) {
      writeExact(row, field, exact, () => shown)
    }
  }

  function changeAmount(row: object): void {
    const held = typed.read(row)
    const sum = money(read(row, 'amount') * read(row, 'price'))
    const sumWithTax = money(read(row, 'amount') * read(row, 'priceWithTax'))
    write(row, { ...net(sum), ...gross(sumWithTax), taxMoney: money(sumWithTax - sum) })
    if (held && isPrice(held)) typed.write(row, held)
  }

  /**
   * Keeps the amount as entered and reads it in the new unit. Going back to the previous unit restores its
   * figures, unless something was edited meanwhile.
   */
  function changeUnit(row: CloudLine, newUnit: LineUnit, mode?: TaxMode): void {
    const held = terms.read(row) ?? { unit: row.unitDTO, figures: figuresOf(row) }
    if (isEqualNumberString(newUnit.value, held.unit?.value)) {
      restore(row, held.figures)
    } else {
      const factor = unitFactor(newUnit, row.unitDTO)
      const price = read(row, 'price') * factor
      const sum = money(read(row, 'amount') * price)
      const sumWithTax = addTax(row, sum, mode)
      const converted = {
        price,
        priceWithTax: withTax(row, price, mode),
        ...net(sum),
        ...gross(sumWithTax),
        taxMoney: money(sumWithTax - sum),
        inBusPlanAmount: read(row, 'inBusPlanAmount') / factor,
      }
      write(row, converted, true)
    }
    row.unitDTO = newUnit
    terms.write(row, held)
  }

  /** Gives back the figures that the line had before it became a gift, for its present amount, unit and tax rate. */
  function undoGift(row: CloudLine): void {
    const held = unpaid.read(row)
    if (!held) return
    unpaid.write(row, undefined)
    const { unitDTO } = row
    const rate = read(row, 'taxes')
    restore(row, held.figures)
    // The amount comes first, because `changeUnit` keeps the figures for the way back.
    if (read(row, 'amount') !== held.amount) changeAmount(row)
    if (unitDTO && unitFactor(unitDTO, held.unit) !== 1) {
      row.unitDTO = held.unit
      changeUnit(row, unitDTO)
    }
    if (!rate || !roles.taxes) return
    Object.assign(row, { [roles.taxes]: rate })
    changeTaxes(row)
  }

  return {
    ...roles,

    changeAmount,

    changePrice(row: object, mode?: TaxMode): void {
      forgetExact(row, roles.price ?? '')
      write(row, net(money(read(row, 'amount') * read(row, 'price'))))
      changeTaxes(row, mode)
      typed.write(row, 'price')
    },

    changePriceWithTax(row: object, mode?: TaxMode): void {
      forgetExact(row, roles.priceWithTax ?? '')
      const sumWithTax = money(read(row, 'amount') * read(row, 'priceWithTax'))
      const sum = removeTax(row, sumWithTax, mode)
      write(row, {
        ...net(sum),
        ...gross(sumWithTax),
        price: priceFrom(row, sum) ?? removeTax(row, read(row, 'priceWithTax'), mode),
        taxMoney: money(sumWithTax - sum),
      })
      typed.write(row, 'priceWithTax')
    },

    /** In a bill with freight, the user edits the total without freight. */
    changeMoney(row: object, mode?: TaxMode): void {
      const role = withFreight ? 'sumNoTransPrice' : 'sumPrice'
      const sum = read(row, role)
      const sumWithTax = addTax(row, sum, mode)
      write(row, {
        ...(withFreight && { sumPrice: sum }),
        ...gross(sumWithTax),
        price: priceFrom(row, sum),
        priceWithTax: priceFrom(row, sumWithTax),
        taxMoney: money(sumWithTax - sum),
      })
      typed.write(row, role)
    },

    changeMoneyWithTax(row: object, mode?: TaxMode): void {
      const role = withFreight ? 'sumNoTransPriceWithTax' : 'sumPriceWithTax'
      const sumWithTax = read(row, role)
      const sum = removeTax(row, sumWithTax, mode)
      write(row, {
        ...(withFreight && { sumPriceWithTax: sumWithTax }),
        ...net(sum),
        price: priceFrom(row, sum),
        priceWithTax: priceFrom(row, sumWithTax),
        taxMoney: money(sumWithTax - sum),
      })
      typed.write(row, role)
    },

    /** Returns the field of the price or total that the user has typed. A total is right only for the line's amount then. */
    typedIn(row: object): { field: string; isMoney: boolean } | undefined {
      const role = typed.read(row)
      const field = role && roles[role]
      return field ? { field, isMoney: !isPrice(role) } : undefined
    },

    changeTaxes,

    changeUnit,

    /** Sets price, total and tax of a gift to 0; its amounts stay. A line that is no gift any more gets them back. */
    giftChange(row: CloudLine): void {
      if (!row.giftFlag) return undoGift(row)
      unpaid.write(row, { unit: row.unitDTO, amount: read(row, 'amount'), figures: figuresOf(row) })
      write(row, { ...net(0), ...gross(0), price: 0, priceWithTax: 0, taxes: 0, taxMoney: 0 })
    },

    computeAmountByWeight(weight: number, row: CloudLine): number {
      const baseUnits = weight * countValueOf(row.goodsDTO)
      return amount(divide(baseUnits, readNumber(row.unitDTO?.value)))
    },
  }
}

export interface StockTakingLine {
  goodsDTO?: { countValue?: unknown } | null
  busUnitRatio?: unknown
  assistUnitRatio?: unknown
  busFactAmount1?: unknown
  busBillAmount1?: unknown
  busDiffAmount?: unknown
  busFactAmount2?: unknown
  busBillAmount2?: unknown
  busDiffAmount2?: unknown
  assistFactAmount?: unknown
  assistBillAmount?: unknown
  assistDiffAmount?: unknown
}

/** Lines of a centre's stocktake have only amounts: counted, booked, and the difference. */
export function stockTakingCalculator(decimals: () => Decimals) {
  const amount = (value: unknown) => toFixedParseNumber(value, decimals().amount)
  /** A line that hasn't been counted yet shows no difference. */
  const difference = (counted: unknown, booked: unknown) =>
    counted == null ? 0 : amount(readNumber(counted) - readNumber(booked))

  return {
    ...cloudLineCalculator('centerCheckBill4cld', decimals),

    computeAssistAmount(row: StockTakingLine): void {
      row.assistFactAmount = amount(divide(readNumber(row.busFactAmount1), readNumber(row.assistUnitRatio)))
    },

    computeDiffAmount(row: StockTakingLine): void {
      row.busDiffAmount = difference(row.busFactAmount1, row.busBillAmount1)
    },

    computeDiffAmount2(row: StockTakingLine): void {
      row.busDiffAmount2 = difference(row.busFactAmount2, row.busBillAmount2)
    },

    computeDiffAssistAmount(row: StockTakingLine): void {
      row.assistDiffAmount = difference(row.assistFactAmount, row.assistBillAmount)
    },

    computeAmountByWeight(weight: number, row: StockTakingLine): number {
      const baseUnits = weight * countValueOf(row.goodsDTO)
      return amount(divide(baseUnits, readNumber(row.busUnitRatio)))
    },
  }
}

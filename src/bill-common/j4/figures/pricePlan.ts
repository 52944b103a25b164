import { readExact } from '@/core/pure/exact'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { BillLine, LineGoods, LineUnit } from '../../lines'
import { round } from '../../round'

/** The price that a supplier has agreed to for some goods, per `unit`. */
export interface PricePlan {
  price?: number
  /** Tax rate as a fraction. */
  taxes?: number
  priceWithTax?: number
  /** Without it, the price is for whichever unit the goods have. */
  unit?: LineUnit | null
  /** Set if the price is fixed, apart from these percentages up and down. */
  priced?: unknown
  floatRate?: number
  downFloatRate?: number
}

export interface PlannedGoods extends LineGoods {
  unitsId?: string
  unitName?: string
  unitValue?: number
  barCodeFlag?: string
}

export interface PlannedLine extends BillLine {
  goodsDTO?: PlannedGoods | null
  unitDTO?: (LineUnit & { codeFlag?: string }) | null
  pricePlanDTO?: PricePlan | null
  /** "1": the price comes from the plan. */
  getPriceWay?: string | number
  price?: number
  taxPrice?: number | string
  tax?: number
}

export const ownUnit = ({ unitsId, unitName, unitValue, barCodeFlag }: PlannedGoods) => ({
  id: unitsId,
  name: unitName,
  value: unitValue,
  codeFlag: barCodeFlag,
})

const isPricedByPlan = ({ getPriceWay }: PlannedLine) => String(getPriceWay) === '1'

/** Sets price, tax rate and unit by the supplier's plan. Goods that aren't priced by bar code get their own unit. */
export function priceByPlan<Line extends PlannedLine>(line: Line): Line {
  const { pricePlanDTO: plan, goodsDTO } = line
  const row: Line = { ...line, price: 0, taxPrice: 0, tax: 0 }
  if (!plan) return row
  const { unit, price, taxes, priceWithTax } = plan
  const isInOwnUnit = isPricedByPlan(line) && goodsDTO?.barCodeFlag === '0'
  row.unitDTO = isInOwnUnit ? ownUnit(goodsDTO) : { ...(unit ?? line.unitDTO) }
  const factor = unitFactor(row.unitDTO, unit)
  row.tax = readNumber(taxes)
  row.price = round(round(price) * factor)
  row.taxPrice = round(round(priceWithTax) * factor)
  return row
}

interface OrderedLine extends PlannedLine {
  busUnitAmount?: number | string
  moneyWithTax?: number | string
}

/**
 * Returns the message for a price outside the agreed range. A price is also accepted if the line's money fits
 * the range: with small or converted amounts, the price itself may be off by rounding alone.
 */
export function offPlan(line: OrderedLine): string | undefined {
  const { pricePlanDTO: plan, unitDTO, taxPrice, moneyWithTax } = line
  if (!plan?.priced || !isPricedByPlan(line)) return undefined
  // Lines are priced by the rounded price, which in a larger unit differs more.
  const prices = [readNumber(plan.priceWithTax), round(plan.priceWithTax)]
  const factor = unitFactor(unitDTO, plan.unit)
  const low = round(Math.min(...prices) * factor * (1 - round(plan.downFloatRate) / 100))
  const high = round(Math.max(...prices) * factor * (1 + round(plan.floatRate) / 100))
  const amount = readExact(line, 'busUnitAmount')
  /** How much rounding may have changed a fractional amount. */
  const leeway = Number.isInteger(amount) ? 0 : 0.5 / 10 ** store.sysPointSize
  const isWithin = (figure: unknown, least: number, most: number) =>
    readNumber(figure) >= round(low * least) && readNumber(figure) <= round(high * most)
  const isPaid = amount > 0 && isWithin(moneyWithTax, amount - leeway, amount + leeway)
  if (isWithin(taxPrice, 1, 1) || isPaid) return undefined
  return `含税单价：请填写 ${low} 到 ${high} 范围内的数值！`
}

import type { CloudLineBill } from '@/core/pure/cloudLines'
import { $qyCalculation } from '@/core/state/calculation'
import type { LineFigures } from '../versions/figures'

/** Returns the figures of a line that belong together, for cloud bills whose moneys the app works out. */
export function cloudFigures(bill: Exclude<CloudLineBill, 'centerCheckBill4cld'>): LineFigures {
  const { amount, changeAmount, typedIn, ...roles } = $qyCalculation(bill)
  const { price, priceWithTax, taxes, taxMoney } = roles
  const { sumPrice, sumNoTransPrice, sumPriceWithTax, sumNoTransPriceWithTax } = roles
  const moneys = [sumPrice, sumNoTransPrice, sumPriceWithTax, sumNoTransPriceWithTax, taxMoney]
  return {
    amounts: [amount, amount === 'busUnitInAmount' ? 'inAssistAmount' : 'outAssistAmount'],
    terms: [price, priceWithTax, taxes, ...moneys].filter((field) => field !== undefined),
    follow: changeAmount,
    typedIn,
  }
}

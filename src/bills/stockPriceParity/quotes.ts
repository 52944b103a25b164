import { markEdited, type LineGoods } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import type { Line, Quote } from './record'

export function prepareLine(line: Line): void {
  line.price = round(line.price)
  line.noTaxPrice = round(line.noTaxPrice)
}

/** Returns a quote in the form that lines use; "" for a missing quote. */
function settled(quote: Quote | null | undefined) {
  const { supplier, price, noTaxPrice, taxes } = quote ?? {}
  return {
    supplier: { id: supplier?.id ?? '', name: supplier?.name ?? '' },
    price: quote ? round(price) : '',
    noTaxPrice: quote ? round(noTaxPrice) : '',
    taxes: taxes ?? '',
  }
}

export interface QuotedLine extends Line {
  /** The id of the quotation. */
  billId?: string
  minSeller?: Quote | null
  sumMinSeller?: Quote | null
}

/** Makes a new line from a line of a quotation. The lowest quote is preset. */
export function lineOfQuotation({ id, billId: _quotation, ...line }: QuotedLine): Line {
  const [min, sumMin] = [settled(line.minSeller), settled(line.sumMinSeller)]
  const made: Line = {
    ...{ ...line, ...min, changeType: 'add', preDetailId: id },
    ...{ minSupplier: min.supplier, minPrice: min.price, minNoTaxPrice: min.noTaxPrice, minTaxes: min.taxes },
    sumMinSupplier: sumMin.supplier,
    sumMinPrice: sumMin.price,
    sumMinNoTaxPrice: sumMin.noTaxPrice,
    sumMinTaxes: sumMin.taxes,
  }
  prepareLine(made)
  return made
}

function take(line: Line, quote: Quote): void {
  Object.assign(line, settled(quote))
  markEdited(line)
}

export const takeLowest = (line: Line): void =>
  take(line, {
    supplier: line.minSupplier,
    price: line.minPrice,
    noTaxPrice: line.minNoTaxPrice,
    taxes: line.minTaxes,
  })

export const takeLowestInSum = (line: Line): void =>
  take(line, {
    supplier: line.sumMinSupplier,
    price: line.sumMinPrice,
    noTaxPrice: line.sumMinNoTaxPrice,
    taxes: line.sumMinTaxes,
  })

/** A supplier to choose from, with its quotes for the requested goods. */
export interface QuotingSupplier {
  id?: string
  name?: string
  supplierGoodsPrice?: (Quote & { goodsDTO?: LineGoods })[] | null
}

/** Sets lines to the prices of one supplier. Goods that it hasn't quoted stay as they are. */
export function takeSupplier(lines: readonly Line[], { supplierGoodsPrice }: QuotingSupplier): void {
  for (const line of lines) {
    const quote = supplierGoodsPrice?.find(({ goodsDTO }) => goodsDTO?.id === line.goodsDTO?.id)
    if (!quote) continue
    const { supplier, price, noTaxPrice, taxes } = quote
    Object.assign(line, { supplier, price, noTaxPrice, taxes })
    markEdited(line)
  }
}

/** Names the suppliers whose total can't be compared, with the goods that they haven't quoted; "" if there are none. */
export function missingQuotes(lines: readonly Line[]): string {
  const missing = new Map<string | undefined, { name?: string; goods: string[] }>()
  for (const { goodsDTO, seller } of lines) {
    for (const { supplier, price, noTaxPrice } of seller ?? []) {
      if (readNumber(price) && readNumber(noTaxPrice)) continue
      const known = missing.get(supplier?.id) ?? { name: supplier?.name, goods: [] }
      known.goods.push(`${goodsDTO?.code ?? ''}${goodsDTO?.name ?? ''}`)
      missing.set(supplier?.id, known)
    }
  }
  const texts = [...missing.values()].map(({ name, goods }) => `${name ?? ''}未提供${goods.join('、')}报价`)
  return texts.length ? `${texts.join(', ')}，无法比价` : ''
}

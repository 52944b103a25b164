import { stores, warehouses } from './data/organisations'
import { centreHouses } from './centreLines'
import { issued, pickFlatGoods, pricedLine, round, scanFlatGoods } from './pickLines'
import type { Call } from './route'
import type { Fields } from './types'

export const [store] = stores
export const storeHouses = warehouses.filter(({ shopId }) => shopId === store?.id)

const open = { canChangePriceFlag: true, canChangeTaxFlag: true }

/** A line of goods that leave one of the centre's warehouses. */
export function sentLine(code: string, amount: number, more: Fields = {}, unit?: string): Fields {
  const line = pricedLine(code, amount, issued, {}, unit)
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  return {
    ...line,
    ...open,
    tax: round(Number(line.tax) * 100),
    assistUnit,
    outAssistAmount: assistUnit ? round(amount / Number(assistUnitRatio)) : 0,
    outHouseDTO: centreHouses[0],
    ...more,
  }
}

const priced = (row: Fields): Fields => ({ ...row, ...open, salePrice: row.busPrice })

/** Returns the goods for a picker; potatoes appear in two units. */
export const pickSoldGoods = (call: Call): Fields[] =>
  pickFlatGoods(call).flatMap((row) => {
    const kilos = priced(row)
    if (row.goodsCode !== '1101') return [kilos]
    const price = Number(row.busPrice) * 20
    const bag = {
      unitId: '袋',
      unitName: '袋',
      unitValue: 20,
      salePrice: price,
      taxesPrice: round(price * 1.09),
    }
    return [kilos, { ...kilos, ...bag }]
  })

/**
 * Returns the line for a scanned code: 3 units of the batch P2. For eggs, the amount to deliver is unknown.
 */
export const scanSoldGoods = (call: Call): Fields[] =>
  scanFlatGoods(call).map((row) => ({
    ...priced(row),
    batchCode: 'P2',
    ...(row.goodsCode !== '2103' && { adviseAmount: 3 }),
  }))

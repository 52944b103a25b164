import { billFamilies } from '@/core/pure/billFamilies'
import { defineFamily } from '@/bill-common/family'
import { readLine, storeFreight } from './lineMoney'
import { houseOf, isCardLocked, type StockInHeader, type StockInLine } from './record'
import { findListed, readBill } from './requests'

/** Goods that a store or a centre receives from a supplier. */
export const stockIn = defineFamily<StockInHeader, StockInLine>({
  ...billFamilies.stockInBill,
  rights: 'shopStockInBill',
  read: readBill,
  // Whoever may add a bill fills it in, also without the right to save stored ones.
  isEditable: (header) => !header.id || !isCardLocked(header),
  houseOf,
  findListed,
  prepareLine: readLine,
  completeLines: (lines) => lines.forEach(storeFreight),
})

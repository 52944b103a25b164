import { goods, goodsClasses } from './data/goods'
import type { Goods } from './data/records'
import { page, search } from './lookup'
import type { Call } from './route'
import type { Bill, Fields } from './types'
import type { World } from './world'

export const round = (value: number) => Math.round(value * 100) / 100

/**
 * Creates a bill line for goods, in the base unit or the given one, with the prices of that unit.
 *
 *   billLine('1101', { busUnitInAmount: 3 }, '袋')
 */
export function billLine(code: string, fields: Fields = {}, unitName?: string): Fields {
  const found = goods.find((known) => known.code === code)
  if (!found) throw new Error(`no goods with the code ${code}`)
  return { ...lineOf(found, unitName), ...fields }
}

/** The names of a family's line fields for the amount, the totals and the tax. */
export interface LineFields {
  amount: string
  /** The total without tax. */
  net: string
  /** The total with tax. */
  gross: string
  tax: string
}

export const received: LineFields = {
  amount: 'busUnitInAmount',
  net: 'inMoney',
  gross: 'inMoneyWithTax',
  tax: 'taxInMoney',
}

/**
 * Creates a line with an amount and its totals, in the fields of a family.
 *
 *   pricedLine('1101', 3, received, { inHouseDTO: kitchen })
 */
export function pricedLine(
  code: string,
  amount: number,
  fields: LineFields,
  more: Fields = {},
  unitName?: string,
): Fields {
  const line = billLine(code, {}, unitName)
  const net = round(amount * Number(line.price))
  const gross = round(net * (1 + Number(line.tax)))
  const moneys = { [fields.net]: net, [fields.gross]: gross, [fields.tax]: round(gross - net) }
  return { ...line, [fields.amount]: amount, ...moneys, ...more }
}

export const issued: LineFields = {
  amount: 'busUnitOutAmount',
  net: 'outMoney',
  gross: 'outMoneyWithTax',
  tax: 'taxOutMoney',
}

/** Sets the amount and its totals at the reference prices; null where there is no price. */
export function consultedLine(line: Fields, busUnitAmount: number): Fields {
  const moneyAt = (price: unknown) => (price === null ? null : round(Number(price) * busUnitAmount))
  const [consultMoney, consultMoneyWithTax] = [moneyAt(line.consultPrice), moneyAt(line.consultTaxPrice)]
  const consultTaxMoney = consultMoney === null ? null : round(Number(consultMoneyWithTax) - consultMoney)
  return { ...line, busUnitAmount, consultMoney, consultMoneyWithTax, consultTaxMoney }
}

/** Adds the totals to a line with a proposed amount. */
export const proposedLine = (line: Fields): Fields =>
  line.busUnitAmount ? consultedLine(line, Number(line.busUnitAmount)) : line

/** Sums up a field over a bill's lines, for lists. */
export const sumOf = ({ details }: Pick<Bill, 'details'>, field: string): number =>
  round(details.reduce((sum, line) => sum + Number(line[field] ?? 0), 0))

/** Returns the names of the receiving warehouses of a bill, for lists. */
export const houseNames = ({ details }: Bill): string =>
  [...new Set(details.map(({ inHouseDTO }) => (inHouseDTO as Fields).name))].join('，')

function lineOf({ units, ...goodsDTO }: Goods, unitName = goodsDTO.unitName): Fields {
  const unitDTO = units.find(({ name }) => name === unitName) ?? units[0]
  const price = round(goodsDTO.price * (unitDTO?.value ?? 1))
  const taxPrice = round(price * (1 + goodsDTO.taxes))
  return { goodsDTO, unitDTO, price, taxPrice, tax: goodsDTO.taxes, giftFlag: false, memo: '' }
}

/** The request field with the chosen class of goods. */
type ClassField = 'goodsTypeId' | 'goodsSmallTypeId'

/** Returns the page of goods for a picker, by class and search text. */
function pickGoods(call: Call, classField: ClassField = 'goodsTypeId'): Goods[] {
  const { removeIds, goodsBigTypeId, [classField]: wanted } = call.fields
  const smallIds = goodsClasses.find(({ id }) => id === goodsBigTypeId)?.smallType.map(({ id }) => id)
  const removed = [removeIds ?? []].flat().join(',').split(',')
  const offered = goods.filter(
    ({ id, classId }) =>
      (wanted || classId) === classId && (smallIds?.includes(classId) ?? true) && !removed.includes(id),
  )
  return page(call, offered).map((row) => priced(call.world, row))
}

/** Makes flour more expensive with each request, to test that picked lines keep their price. */
function priced(world: World, row: Goods): Goods {
  if (row.code !== '4103') return row
  return { ...row, price: round(row.price + 0.1 * world.looksAtFlour++) }
}

/** Returns the lines for a picker; `fields` are the family's additional ones. */
export const pickLines = (call: Call, fields: Fields = {}, classField?: ClassField): Fields[] =>
  pickGoods(call, classField).map((row) => ({ ...lineOf(row), ...fields }))

/** Returns the requested goods, or the lines for a picker if no goods are named. */
export function pickOrFind(call: Call): Fields[] {
  const { goodsId } = call.fields
  const named = goods.filter(({ id }) => id === goodsId)
  return goodsId === undefined ? pickLines(call) : named.map((row) => lineOf(row))
}

/** Converts goods to the flat records of the cloud server. */
const flatGoods = (row: Goods): Fields => ({
  goodsId: row.id,
  goodsName: row.name,
  goodsCode: row.code,
  goodsSpec: row.spec,
  goodsSign: row.pinYin,
  goodsImgUrl: row.imageUrls[0] ?? '',
  barCode: row.barCode,
  expFlag: row.expFlag,
  unitId: row.unitsId,
  unitName: row.unitName,
  unitValue: row.unitValue,
  busPrice: row.price,
  taxesPrice: round(row.price * (1 + row.taxes)),
  taxes: round(row.taxes * 100),
  assistUnit: row.assistUnit,
  assistUnitFlag: row.assistUnitFlag,
  assistUnitRatio: row.assistUnitRatio,
})

export const pickFlatGoods = (call: Call): Fields[] => pickGoods(call).map(flatGoods)

/** Returns the goods for a scanned code on the cloud server. */
export const scanFlatGoods = ({ fields }: Call): Fields[] => search(goods, fields.barcode).map(flatGoods)

/** Returns the lines for scanned barcodes, joined by ","; unknown codes are left out. */
export function linesByBarCode(codes: unknown): Fields[] {
  const wanted = String(codes ?? '').split(',')
  return goods.filter(({ barCode }) => wanted.includes(barCode)).map((row) => lineOf(row))
}

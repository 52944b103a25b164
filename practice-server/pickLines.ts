import { goods, goodsClasses } from './data/goods'
import type { Goods } from './data/records'
import { page, search } from './lookup'
import type { Call } from './route'
import type { Bill, Fields } from './types'
import type { World } from './world'

export const round = (value: number) => Math.round(value * 100) / 100

/**
 * A bill line for some goods, in their base unit or in another one, with the prices of one such unit.
 *
 *   billLine('1101', { busUnitInAmount: 3 }, '袋')
 */
export function billLine(code: string, fields: Fields = {}, unitName?: string): Fields {
  const found = goods.find((known) => known.code === code)
  if (!found) throw new Error(`no goods with the code ${code}`)
  return { ...lineOf(found, unitName), ...fields }
}

/** Where a family's lines hold an amount and the moneys that follow from it. */
export interface LineFields {
  amount: string
  /** Without tax. */
  net: string
  /** With tax. */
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
 * An amount of goods with its moneys, in the fields of a family's lines:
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

/** An amount with its moneys at the reference prices, as far as there are any. */
export function consultedLine(line: Fields, busUnitAmount: number): Fields {
  const moneyAt = (price: unknown) => (price === null ? null : round(Number(price) * busUnitAmount))
  const [consultMoney, consultMoneyWithTax] = [moneyAt(line.consultPrice), moneyAt(line.consultTaxPrice)]
  const consultTaxMoney = consultMoney === null ? null : round(Number(consultMoneyWithTax) - consultMoney)
  return { ...line, busUnitAmount, consultMoney, consultMoneyWithTax, consultTaxMoney }
}

/** What the server proposes to order comes with its moneys, too. */
export const proposedLine = (line: Fields): Fields =>
  line.busUnitAmount ? consultedLine(line, Number(line.busUnitAmount)) : line

/** A field added up over the lines of a bill, for its family's list. */
export const sumOf = ({ details }: Bill, field: string): number =>
  round(details.reduce((sum, line) => sum + Number(line[field] ?? 0), 0))

/** The warehouses that receive the goods of a bill, for its family's list. */
export const houseNames = ({ details }: Bill): string =>
  [...new Set(details.map(({ inHouseDTO }) => (inHouseDTO as Fields).name))].join('，')

function lineOf({ units, ...goodsDTO }: Goods, unitName = goodsDTO.unitName): Fields {
  const unitDTO = units.find(({ name }) => name === unitName) ?? units[0]
  const price = round(goodsDTO.price * (unitDTO?.value ?? 1))
  const taxPrice = round(price * (1 + goodsDTO.taxes))
  return { goodsDTO, unitDTO, price, taxPrice, tax: goodsDTO.taxes, giftFlag: false, memo: '' }
}

/** Under which name a picker sends the class that was chosen. */
type ClassField = 'goodsTypeId' | 'goodsSmallTypeId'

/** The page of goods that a picker asks for, by class and typed text. */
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

/** Flour costs more each time that somebody looks. What was picked before keeps its price. */
function priced(world: World, row: Goods): Goods {
  if (row.code !== '4103') return row
  return { ...row, price: round(row.price + 0.1 * world.looksAtFlour++) }
}

/** The lines that a picker offers; a family adds the fields that its lines have beyond the shared ones. */
export const pickLines = (call: Call, fields: Fields = {}, classField?: ClassField): Fields[] =>
  pickGoods(call, classField).map((row) => ({ ...lineOf(row), ...fields }))

/** The same, or the goods that the request names. */
export function pickOrFind(call: Call): Fields[] {
  const { goodsId } = call.fields
  const named = goods.filter(({ id }) => id === goodsId)
  return goodsId === undefined ? pickLines(call) : named.map((row) => lineOf(row))
}

/** The cloud server gives goods as flat records. */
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

/** The goods that a scanned code of the cloud server names. */
export const scanFlatGoods = ({ fields }: Call): Fields[] => search(goods, fields.barcode).map(flatGoods)

/** The lines for scanned bar codes, joined by ","; none for a code that no goods have. */
export function linesByBarCode(codes: unknown): Fields[] {
  const wanted = String(codes ?? '').split(',')
  return goods.filter(({ barCode }) => wanted.includes(barCode)).map((row) => lineOf(row))
}

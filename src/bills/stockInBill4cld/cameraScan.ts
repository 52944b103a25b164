import { newLineKey } from '@/core/pure/keys'
import { readExact } from '@/core/pure/exact'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { liveLines, markEdited, type House } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { askCode } from '@/bill-common/scan/askCode'
import type { CameraAmount, CameraScan } from '@/bill-common/scan/camera'
import { rateFrom } from '@/bill-common/taxes'
import { callApi } from '@/server'
import type { Header, Line } from './family'
import { calculation, followAssist } from './lineRules'

/** True if a warehouse may have a separate line of the same goods for each unit. */
const allowsEachUnit = () => !['', '0'].includes(String(store.systemParamsCld.stockIn_sameGoodsFlag ?? ''))

const ofGoods = (lines: readonly Line[], house: House, { goodsDTO }: Line) =>
  liveLines(lines).filter((line) => line.inHouseDTO?.id === house.id && line.goodsDTO?.id === goodsDTO?.id)

/** Returns the line that scanned goods are added to; undefined if they get a new one. */
function lineToJoin(lines: readonly Line[], house: House, scanned: Line): Line | undefined {
  const same = ofGoods(lines, house, scanned)
  const ofUnit = same.find(({ unitDTO }) => unitDTO?.id === scanned.unitDTO?.id)
  return ofUnit ?? (allowsEachUnit() ? undefined : same[0])
}

/** Calculates the moneys of a scanned line from its two prices, rounded like amounts. */
function settle(line: Line): void {
  if (line.giftFlag) return void Object.assign(line, { inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 })
  const amount = readNumber(line.busUnitInAmount)
  const inMoney = round(readExact(line, 'price') * amount)
  const inMoneyWithTax = round(readExact(line, 'taxPrice') * amount)
  Object.assign(line, {
    inMoney,
    inMoneyWithTax,
    noTransMoney: inMoney,
    noTransInTaxesMoney: inMoneyWithTax,
    taxInMoney: round(inMoneyWithTax - inMoney),
  })
}

function newLine(lines: readonly Line[], house: House, scanned: Line): Line {
  const { price, taxPrice } = scanned
  // For a second line of the same goods, the server converts the prices without rounding them.
  const isFurtherUnit = ofGoods(lines, house, scanned).length > 0
  return {
    ...scanned,
    ...(isFurtherUnit && { price: round(readNumber(price)), taxPrice: round(readNumber(taxPrice)) }),
    uuid: newLineKey(),
    changeType: 'add',
    tax: rateFrom(scanned.tax),
    inHouseDTO: { ...house },
  }
}

/** Adds scanned goods to the lines of a warehouse. */
export function joinLine(
  lines: Line[],
  house: House,
  scanned: Line,
  { amount, replaces }: CameraAmount,
): void {
  let line = lineToJoin(lines, house, scanned)
  if (line) {
    const { unitDTO = line.unitDTO } = scanned
    const factor = unitFactor(line.unitDTO, unitDTO)
    const held = replaces ? 0 : readNumber(line.busUnitInAmount) * factor
    if (unitDTO && unitDTO.id !== line.unitDTO?.id) calculation.changeUnit(line, unitDTO)
    line.busUnitInAmount = round(held + round(amount))
    markEdited(line)
  } else {
    line = { ...newLine(lines, house, scanned), busUnitInAmount: round(amount) }
    lines.push(line)
  }
  followAssist(line)
  settle(line)
}

/** Returns how the phone's camera finds goods of the bill's supplier, and files them. */
export const cameraFor = ({ rdcDTO, supplierDTO }: Header): CameraScan<Line> => ({
  find: (barCode, house) =>
    askCode(() =>
      callApi<Line>('stockInBill4cld.getItemByBarCode', {
        shopId: rdcDTO?.id ?? '',
        query: { barCode, inHouseId: house.id, supplierId: supplierDTO?.id },
      }),
    ),
  lineToJoin,
  join: joinLine,
})

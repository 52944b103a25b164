import { unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { liveLines, markEdited, type House } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { askCode } from '@/bill-common/scan/askCode'
import type { CameraAmount, CameraScan } from '@/bill-common/scan/camera'
import { scanIntoHouse } from '@/bill-common/scan/scanIntoHouse'
import { callApi } from '@/server'
import { editByHouse } from './houses'
import { lineLocks } from './lineCell'
import { money } from './lineMoney'
import { newLine } from './newLine'
import type { Bill, Line } from './record'

const isIn =
  (house: House) =>
  ({ inHouseDTO }: Line) =>
    inHouseDTO?.id === house.id

/** Returns the line that scanned goods are added to. A server parameter allows a separate line for each unit. */
export function lineToJoin(
  lines: readonly Line[],
  house: House,
  { goodsDTO, unitDTO }: Line,
): Line | undefined {
  const ofGoods = liveLines(lines).filter((line) => isIn(house)(line) && line.goodsDTO?.id === goodsDTO?.id)
  const ofUnit = ofGoods.find((line) => line.unitDTO?.id === unitDTO?.id)
  return ofUnit ?? (store.systemParams.sysStockInSameGoods ? undefined : ofGoods[0])
}

export function joinLine(
  lines: Line[],
  house: House,
  scanned: Line,
  { amount, replaces }: CameraAmount,
): void {
  const held = lineToJoin(lines, house, scanned)
  if (!held) {
    const line = newLine(scanned, house)
    const { pricePlanDTO: plan } = scanned
    // The first goods of a warehouse come with their prices, further ones only with a price plan.
    if (plan && lines.some(isIn(house))) {
      Object.assign(line, { price: round(plan.price), tax: plan.taxes, taxPrice: round(plan.priceWithTax) })
    }
    money.setAmount(line, amount)
    lines.push(line)
    return
  }

  const { unitDTO } = scanned
  const factor = unitFactor(unitDTO, held.unitDTO)
  const before = replaces ? 0 : money.amountOf(held)
  markEdited(held)
  if (unitDTO && unitDTO.id !== held.unitDTO?.id && store.systemParams.sysStockInChangeUnit) {
    if (held.costTaxPrice) held.costTaxPrice *= factor
    money.convert(held, unitDTO)
    money.setAmount(held, before / factor + amount)
  } else {
    money.setAmount(held, amount * factor + before)
  }
}

/** Receives goods with the phone's camera, warehouse by warehouse. */
export function scanByCamera(bill: Bill): Promise<Line[]> {
  const { shopDTO, supplierDTO } = bill.header
  const shopId = shopDTO?.id ?? ''
  const camera: CameraScan<Line> = {
    locks: lineLocks(bill),
    find: (barCode, { id: houseId }) =>
      askCode(() =>
        callApi<{ billAndDetails?: Line[] }>('j4common.getScanCodeBySM', {
          shopId,
          query: { barCode, houseId, supplierId: supplierDTO?.id },
        }),
      ).then(({ billAndDetails }) => billAndDetails?.[0]),
    lineToJoin,
    join: joinLine,
  }

  return editByHouse(bill, (house, lines) => scanIntoHouse(house, lines, camera))
}

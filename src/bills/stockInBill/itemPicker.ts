import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { assistToRow } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker, offeredRow } from '@/bill-common/j4/lines/j4Picker'
import { findUnits } from '@/bill-common/j4/lookups'
import { priceByPlan } from '@/bill-common/j4/figures/pricePlan'
import { refuseLockedAmount } from '@/bill-common/line-list/lineLocks'
import { liveLines, removeLine, type House } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { askCode } from '@/bill-common/scan/askCode'
import { isQrCode } from '@/bill-common/scan/codes'
import { userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { editByHouse } from './houses'
import { lineLocks } from './lineCell'
import { changeUnit, money } from './lineMoney'
import type { Bill, Line } from './record'
import { findPickableByBarCode, readQrCode } from './requests'
import { mergeQrLine, pickableLine } from './scanMerge'

const { changeAssistAmount, checkAddAssistAmount } = $qyJ4Calculation

/** Turns scanned goods into a row. Calculates a missing second amount, so that there is a field to type it. */
export function scannedRow(line: Line): Line {
  if (line.additional?.assistUnitAmount != null) return assistToRow(line)
  const row = offeredRow(line)
  changeAssistAmount(row, 'busUnitInAmount', 'amount')
  return row
}

function handOver(picked: Line, house: House): Line {
  const { freightMoney = 0 } = picked
  const line = {
    ...picked,
    inHouseDTO: { ...house },
    giftFlag: false,
    freightMoney,
  }
  money.followAmount(line)
  return line
}

/** Picks goods that the bill's supplier delivers to one warehouse. Picked goods always become new lines. */
function goodsPicker(bill: Bill, house: House, lines: readonly Line[]): PickerDefinition<Line> {
  const { shopDTO, supplierDTO, businessDate } = bill.header
  const locks = lineLocks(bill)
  const shopId = shopDTO?.id
  const place = { shopId, houseId: house.id, supplierId: supplierDTO?.id }

  async function scanQrCode(code: string, picked: Line[]): Promise<Line | undefined> {
    const scanned = await readQrCode(code, place, bill.id)
    const held = await mergeQrLine(scanned, { held: picked, lines, houseId: house.id })
    if (held) return held
    refuseUnclear(lines, house, scanned)
    void $qyToast.success('扫码添加品项成功！')
    return scannedRow({ ...scanned, autoType: 3 })
  }

  async function scanBarCode(code: string, picked: Line[]): Promise<Line> {
    const found = await askCode(() => findPickableByBarCode(code, place, businessDate))
    const scanned = found ?? refuse('当前仓库无此品项!')
    refuseUnclear(lines, house, scanned)
    const line = pickableLine(
      scanned,
      lines.filter(({ inHouseDTO }) => inHouseDTO?.id === house.id),
    )
    const held = picked.find(({ goodsDTO }) => goodsDTO?.id === line.goodsDTO?.id)
    if (held?.unitDTO) changeUnit(line, held.unitDTO)
    return scannedRow(line)
  }

  return j4Picker<Line>({
    amount: 'busUnitInAmount',
    money: { ...money, changeUnit },
    keepsZero: true,
    previews: true,
    unitsInRows: true,
    fixedUnits: !store.systemParams.sysStockInChangeUnit,
    classesOf: shopId,
    url: userUrl('/stockindetails', shopId),
    body: { ...place, workDate: businessDate, removeIds: [], type: 0, unitLimit: true },
    classField: 'goodsTypeId',
    bigClassField: 'goodsBigTypeId',
    noText: '',
    prepareRow: priceByPlan,
    assistIsAside: true,
    findUnits: (row) => findUnits(row, shopId),
    async leave(row, toSearch) {
      if (readNumber(row.busUnitInAmount) > 0) {
        refuseUnclear(lines, house, row)
        const [same] = linesToReplace(lines, house, row)
        if (same) refuseLockedAmount(locks, same)
      }
      if (!toSearch) await checkAddAssistAmount(row, 'busUnitInAmount')
    },
    handBack: (line) => handOver(line, house),
    scan: (code, picked) => (isQrCode(code) ? scanQrCode(code, picked) : scanBarCode(code, picked)),
  })
}

/** Returns the lines that picked goods may replace: of the same goods or, if these may have several, the same batch. */
const linesToReplace = (lines: readonly Line[], house: House, picked: Line) =>
  liveLines(lines).filter(
    ({ inHouseDTO, goodsDTO, batchCode }) =>
      inHouseDTO?.id === house.id &&
      goodsDTO?.id === picked.goodsDTO?.id &&
      (!store.systemParams.sysStockInSameGoods || (Boolean(batchCode) && batchCode === picked.batchCode)),
  )

/** Refuses goods that stand on several lines, unless that is allowed: it is unclear which line they would replace. */
function refuseUnclear(lines: readonly Line[], house: House, picked: Line): void {
  const isUnclear = !store.systemParams.sysStockInSameGoods && linesToReplace(lines, house, picked).length > 1
  if (isUnclear) refuse('不能重复添加品项！', 'fail')
}

/** Adds picked lines to their warehouse. Each replaces the one line of the same goods or batch, if there is one. */
export function addPicked(lines: Line[], house: House, picked: readonly Line[]): void {
  for (const line of picked) {
    const [same, another] = linesToReplace(lines, house, line)
    if (same && !another) removeLine(lines, same)
    lines.push(line)
  }
}

/** Lets the user pick goods and delete lines, warehouse by warehouse. */
export const editStockInHouses = (bill: Bill): Promise<Line[]> =>
  editByHouse(bill, async (house, lines) => {
    addPicked(lines, house, await pickGoods([], goodsPicker(bill, house, lines)))
    return lines
  })

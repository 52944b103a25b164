import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { weighedLocks } from '@/bill-common/j4/weighedLocks'
import { searchLines } from '@/bill-common/line-list/linePopups'
import { liveLines, markEdited, type LineGoods, type LineUnit } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import type { CameraAmount, CameraScan } from '@/bill-common/scan/camera'
import { scanIntoHouse } from '@/bill-common/scan/scanIntoHouse'
import { $qyNative } from '@/device/bridge'
import { $qyApi } from '@/server'
import { Declined } from '@/ui/messages'
import { followCount, newLine } from './counting'
import { lineCell } from './lineRules'
import { makeLines } from './lookups'
import {
  hasOneUnit,
  isInColumns,
  unitOf,
  type CheckBill,
  type CheckHeader,
  type CheckLine,
  type CountField,
} from './record'
import { ofGoods } from './scanning'

interface GoodsWithUnits extends LineGoods {
  /** "1" marks the unit in which the goods are counted, and that of the books. */
  unitDTOS?: (LineUnit & { checkUnit?: string; operUnit?: string })[]
}

/** The goods of a code in the form of a line, in their own units. */
function lineOf({ id, name, code, pinYin, spec, unitDTOS = [] }: GoodsWithUnits): CheckLine {
  const goodsCheckUnit = unitDTOS.find(({ checkUnit }) => checkUnit === '1')
  const books = unitDTOS.find(({ operUnit }) => operUnit === '1')
  const goodsBusUnit = books?.id === goodsCheckUnit?.id ? undefined : books
  return { uuid: '', goodsDTO: { id, name, code, pinYin, spec }, goodsCheckUnit, goodsBusUnit }
}

/** The amounts in which the camera counts a line: those of a plan have one. */
function countedFields(line: CheckLine, header: CheckHeader): CountField[] {
  const fields: CountField[] = ['checkUnitAmount', 'busUnitAmount']
  if (isInColumns(header)) fields.reverse()
  const own = fields.filter(
    (field) => line[unitOf[field]] && !(field === 'busUnitAmount' && hasOneUnit(line)),
  )
  return own.slice(0, header.planId ? 1 : 2)
}

/** Files what was counted. A count that takes the place of another one takes all of it, but on a bill by plan. */
export function fileCount(
  lines: CheckLine[],
  scanned: CheckLine,
  { amount, amounts = [amount], replaces }: CameraAmount,
  header: CheckHeader,
): void {
  const [held] = ofGoods(liveLines(lines), scanned)
  const line: CheckLine = held ?? { ...scanned, uuid: newLineKey(), changeType: 'add' }
  if (!held) lines.push(line)
  const fields = countedFields(line, header)
  const isWhole = !held || (replaces && !header.planId)
  let isChanged = false
  for (const field of ['busUnitAmount', 'checkUnitAmount'] as const) {
    const place = fields.indexOf(field)
    if (place < 0 && !isWhole) continue
    const before = readNumber(line[field])
    const count = round(readNumber(amounts[place]) + (held && !replaces ? before : 0))
    isChanged ||= count !== before
    line[field] = count
  }
  if (!isChanged) return
  markEdited(line)
  followCount(line)
}

const cameraFor = ({ header }: CheckBill): CameraScan<CheckLine> => ({
  locks: weighedLocks,
  houseLabel: '盘点仓库：',
  find: (code, house) =>
    $qyApi<{ goods?: GoodsWithUnits[] }>(
      'checkBill.list4AddCheckDetailPlan',
      header.shopDTO?.id ?? '',
    )({
      data: {
        ...{ houseId: house.id, paged: true, start: 0, size: 1, goodsTypeId: null },
        ...{ workDate: header.businessDate, searchText: code },
        ...(header.planId && { planId: header.planId }),
      },
    }).then(({ goods: [found] = [] }) => {
      if (!found) throw new Declined()
      return lineOf(found)
    }),
  lineToJoin(lines, _house, scanned) {
    const [held] = ofGoods(liveLines(lines), scanned)
    return held ?? (header.planId ? refuse('当前品项不能新增!') : undefined)
  },
  units: (line) =>
    countedFields(line, header).map((field) => ({
      label: isInColumns(header) ? '单位1：' : field === 'checkUnitAmount' ? '盘点单位：' : '核算单位：',
      name: line[unitOf[field]]?.name,
    })),
  join: (lines, _house, scanned, amount) => fileCount(lines, scanned, amount, header),
})

/** Goods that the camera has found beyond the bill's become lines with what the books say of them. */
async function completeNew({ lines, header }: CheckBill, counted: CheckLine[]): Promise<CheckLine[]> {
  const found = counted.filter(({ uuid }) => !lines.some((line) => line.uuid === uuid))
  if (!found.length) return counted
  const made = await makeLines(
    header,
    found.map(({ goodsDTO }) => goodsDTO),
  )
  return counted.map((line) => {
    const [full] = found.includes(line) ? ofGoods(made, line) : []
    const { busUnitAmount, checkUnitAmount } = line
    return full ? newLine({ ...full, busUnitAmount, checkUnitAmount }, header) : line
  })
}

/** Each code that the phone's camera reads is counted by hand, and adds to its line or replaces what that has. */
export function countByCamera(bill: CheckBill): Promise<CheckLine[]> {
  const camera = cameraFor(bill)
  const house = bill.header.houseDTO ?? {}
  return searchLines(bill.lines, {
    title: '扫码',
    cell: { ...lineCell(bill), edit: undefined },
    isFixed: true,
    withoutBoxes: true,
    inRanges: true,
    disabled: !bill.isEditable(),
    scanHouse: house,
    readCode: $qyNative.barcodeScan,
    async scan(code, { lines }) {
      lines.splice(0, lines.length, ...(await scanIntoHouse(house, lines, camera, code)))
    },
    complete: (lines) => completeNew(bill, lines),
  })
}

import { newLineKey } from '@/core/pure/keys'
import { readExact, writeExact } from '@/core/pure/exact'
import { unitFactor } from '@/core/pure/numbers'
import { isLive, liveLines, markEdited, type BillLine, type LineUnit } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { followCount, startCounts } from './counting'
import { hasOneUnit, isInColumns, unitOf, type Header, type Line, type CountField } from './record'

export const ofGoods = <Any extends BillLine>(lines: readonly Any[], { goodsDTO }: BillLine): Any[] =>
  lines.filter((line) => line.goodsDTO?.id === goodsDTO?.id)

/** Adds an amount to a line's count, to the one in the same unit if there is one, otherwise converted to the first. */
export function addCount(line: Line, unit: LineUnit | null | undefined, header: Header, amount = 1): void {
  const fields: CountField[] = ['checkUnitAmount', 'busUnitAmount']
  // With a single unit, only `checkUnitAmount` can be corrected by hand.
  if (isInColumns(header) && !hasOneUnit(line)) fields.reverse()
  const own = fields.filter((field) => line[unitOf[field]])
  const field = own.find((one) => line[unitOf[one]]?.id === unit?.id) ?? own[0] ?? 'checkUnitAmount'
  writeExact(line, field, readExact(line, field) + amount * unitFactor(unit, line[unitOf[field]]), round)
  markEdited(line)
  followCount(line)
}

const unitFields = ['unitDTO', 'goodsCheckUnit', 'goodsBusUnit'] as const

/**
 * Files the line of a scanned batch. A batch on the bill gets the new book amount; another batch is added, provided
 * that a line of its goods uses the same unit.
 */
export function fileBatch(lines: Line[], scanned: Line, header: Header): { line: Line; message?: string } {
  const known = ofGoods(liveLines(lines), scanned)
  const unit = unitFields.find((field) => scanned[field]?.id) ?? 'unitDTO'
  const ofUnit = known.filter((line) => scanned[unit]?.id && line[unit]?.id === scanned[unit].id)
  if (known.length && !ofUnit.length) refuse('不能重复添加品项！', 'fail')

  const { accountAmount, batchCode } = scanned
  const held = ofUnit.find((line) => line.batchCode != null && line.batchCode === batchCode)
  if (held) {
    Object.assign(held, { accountAmount, accountMoney: 0 })
    markEdited(held)
    followCount(held)
    return { line: held }
  }

  // Reuses the id of a deleted line: the server refuses to delete and add the same batch in one save.
  const removed = lines.findIndex((line) => scanned.id && line.id === scanned.id && !isLive(line))
  const id = removed >= 0 || !known.length ? scanned.id : undefined
  const line: Line = {
    ...scanned,
    id,
    uuid: newLineKey(),
    accountMoney: 0,
    changeType: id ? 'edit' : 'add',
  }
  startCounts(line, header)
  followCount(line)
  if (removed >= 0) lines[removed] = line
  else lines.push(line)
  return { line, message: known.length ? '追加成功！' : '扫码添加品项成功！' }
}

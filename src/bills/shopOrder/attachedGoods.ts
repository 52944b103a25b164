import { newLineKey } from '@/core/pure/keys'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { isLive, markEdited, removeLine } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { followAmount } from './figures'
import { isOn, type AttachedGoods, type Line } from './record'

// Some goods bring others along: a fixed amount for each batch ordered. If the server wants these attached goods
// shown, they have lines of their own, behind the line of their main goods.

/** True if a line only follows its main goods. */
export const isAttached = ({ attachGoods }: Line): boolean =>
  Boolean(attachGoods) && isOn('sysOrderGoodsAttachShow')

/** Returns the lines that a main line has brought along. */
export const attachedTo = (main: Line, lines: readonly Line[]): Line[] =>
  main.goodsAttachList
    ? lines.filter(
        (line) =>
          isLive(line) &&
          isAttached(line) &&
          line.attachGoods?.id === main.goodsDTO?.id &&
          line.houseDTO?.id === main.houseDTO?.id,
      )
    : []

/** Deletes a line together with its attached lines. */
export function removeWithAttached(lines: Line[], line: Line): void {
  for (const gone of [...attachedTo(line, lines), line]) removeLine(lines, gone)
}

interface Place {
  /** True in the line search, which adds several new lines in reverse order. */
  isReversed?: boolean
}

/** Updates the attached lines after the amount of a main line has changed. */
export function followMain(lines: Line[], main: Line, { isReversed }: Place = {}): void {
  const rules = main.goodsAttachList
  if (!isOn('sysOrderGoodsAttachShow') || !rules?.length || !isLive(main)) return

  const baseUnits = readNumber(main.busUnitAmount) * readNumber(main.unitDTO?.value)
  const batches = ({ attachGoodsMainAmount }: AttachedGoods) =>
    Math.floor(dropNoise(baseUnits / attachGoodsMainAmount))
  const amountOf = (rule: AttachedGoods) => round(batches(rule) * rule.busAmount)
  const isReached = rules.some((rule) => batches(rule) > 0)

  const attached = attachedTo(main, lines)
  for (const line of attached) {
    if (!isReached) {
      removeLine(lines, line)
      continue
    }
    const rule = rules.find(({ goods }) => goods.id === line.goodsDTO?.id)
    if (!rule) continue
    line.busUnitAmount = amountOf(rule)
    markEdited(line)
    followAmount(line)
  }
  // When an amount is typed for the first time, attached lines are added even if it is too small for a batch.
  if (attached.length || (main.attachGoodsMainAmount != null && !isReached)) return

  const added = rules.map((rule) => {
    const { id, name, value } = rule.busUnit
    const line: Line = {
      ...deepCopy(rule),
      uuid: newLineKey(),
      changeType: 'add',
      houseDTO: main.houseDTO,
      goodsDTO: deepCopy(rule.goods),
      attachGoods: deepCopy(main.goodsDTO),
      unitDTO: { id, name, value },
      busUnitAmount: amountOf(rule),
    }
    followAmount(line)
    return line
  })
  main.attachGoodsMainAmount = rules.at(-1)?.attachGoodsMainAmount
  const place = lines.findIndex(({ uuid }) => uuid === main.uuid)
  lines.splice(place + 1, 0, ...(isReversed ? added.reverse() : added))
}

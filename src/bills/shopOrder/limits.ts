import { dropNoise, readNumber } from '@/core/pure/numbers'
import { $qyNotify } from '@/ui/messages'
import type { Line } from './record'

/** Checks an amount against the ordering plan. The message names all limits, whichever is broken. */
export function brokenLimits(
  line: Pick<Line, 'busUnitAmount' | 'maxOrder' | 'minOrder' | 'rounding'>,
): string | undefined {
  const amount = readNumber(line.busUnitAmount)
  const most = readNumber(line.maxOrder)
  const least = readNumber(line.minOrder)
  const step = readNumber(line.rounding)
  const isBroken =
    (most && amount > most) ||
    (least && amount < least) ||
    (step && !Number.isInteger(dropNoise(amount / step)))
  if (!isBroken) return undefined
  return [
    most ? `订货数量不能大于最大数量${most}\n` : '',
    least ? `订货数量不能小于最小数量${least}\n` : '',
    step ? `订货数量必须是${step}的倍数` : '',
  ].join('')
}

/** Returns why the amount of a line is wrong; undefined if it is right. */
export function wrongAmount(line: Line): string | undefined {
  const isMissing = readNumber(line.busUnitAmount) === 0 && !line.must
  return brokenLimits(line) ?? (isMissing ? '非必订品项订货数量不能为0' : undefined)
}

/** Like `wrongAmount`, for the picker: goods that aren't ordered break no limit. */
export const wrongPick = (row: Line): string | undefined =>
  readNumber(row.busUnitAmount) !== 0 || row.must ? brokenLimits(row) : undefined

/** Shows the message and throws `refusal`, if there is a message. */
export function refuseAmount(message: string | undefined, refusal: object): void {
  if (!message) return
  void $qyNotify.fail(message)
  throw refusal
}

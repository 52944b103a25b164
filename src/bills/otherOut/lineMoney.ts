import { divide, readNumber } from '@/core/pure/numbers'
import type { LineUnit } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { OtherOutLine } from './record'

const followAssist = (line: OtherOutLine) =>
  void $qyJ4Calculation.changeAssistAmount(line, 'busUnitOutAmount', 'amount')

/** The money follows an amount: the line's, or a count that stands for it. */
function followAmount(line: OtherOutLine, amount: unknown = line.busUnitOutAmount): void {
  line.outMoney = line.giftFlag ? 0 : round(readNumber(line.price) * round(amount))
}

function changeAmount(line: OtherOutLine): void {
  followAmount(line)
  followAssist(line)
}

/** These bills know one price and one money of a line, both without tax. */
export const money = {
  followAmount,
  changeAmount,

  setAmount(line: OtherOutLine, amount: number): void {
    line.busUnitOutAmount = round(amount)
    changeAmount(line)
  },

  /** Corrects the unit alone: the same number of them, for the same money. */
  changeUnit(line: OtherOutLine, unit: LineUnit): void {
    line.unitDTO = unit
    if (readNumber(line.busUnitOutAmount) !== 0) followAssist(line)
  },

  /** Completes a line as it arrives: its price follows from its money, which is exact. */
  read(line: OtherOutLine): void {
    const amount = readNumber(line.busUnitOutAmount)
    const price = line.giftFlag ? undefined : divide(readNumber(line.outMoney), amount)
    Object.assign(line, {
      price: round(price ?? line.price),
      busUnitOutAmount: round(amount),
      outMoney: round(line.outMoney),
    })
  },
}

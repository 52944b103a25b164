import { countValueOf } from '@/core/pure/countValue'
import {
  calcCostMoney,
  calcMoney,
  followAssistAmount,
  type J4CostLine,
  type J4EditedField,
  type J4Line,
} from '@/core/pure/j4Lines'
import { divide, readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyNotify } from '@/ui/messages/notify'

const round = (value: unknown) => toFixedParseNumber(value, store.sysPointSize)

const assistIsOn = () => store.systemParams.sysOpenAssistUnitAmount === true
const assistIsRequired = () => assistIsOn() && store.systemParams.sysAssistAmountMustFill === true

function assistRules() {
  const { sysAssistAmountRule, sysAssistAmountDecimal } = store.systemParams
  const follows =
    sysAssistAmountRule === 0 ? 'assistAmount' : sysAssistAmountRule === 1 ? 'amount' : undefined
  return { follows, decimalsAllowed: sysAssistAmountDecimal === 1 } as const
}

const isAboveZero = (row: J4Line, field: string) => readNumber((row as Record<string, unknown>)[field]) > 0

async function refuse(): Promise<never> {
  void $qyNotify.fail('辅助数量必须大于0')
  throw '数量不符合规则'
}

/** Whether the assist amount that a line cell shows is missing. */
function lacksAssistAmount({ additional, assistUnit, assistUnitAmount }: J4Line): boolean {
  if (additional?.assistUnit) return round(additional.assistUnitAmount) === 0
  return Boolean(assistUnit) && assistUnitAmount === 0
}

const operations = {
  /** Call it after each edit of an amount or an assist amount. False for a line without assist amounts. */
  changeAssistAmount(row: J4Line, amountField: string, edited: 'amount' | 'assistAmount'): boolean {
    if (!assistIsOn() || !row.goodsDTO?.hasAssistUnit) return false
    followAssistAmount(row, amountField, edited, assistRules(), store.sysPointSize)
    return true
  },

  /** Gives a new line its first assist amount. */
  setDataAssist(row: J4Line): void {
    if (assistIsOn()) row.assistUnitAmount = assistIsRequired() ? 1 : 0
  },

  /** For a line cell whose amount or assist amount loses the focus. */
  async checkAssistAmount(row: J4Line, amountField?: string): Promise<void> {
    const counts = amountField === undefined || isAboveZero(row, amountField)
    if (assistIsRequired() && counts && lacksAssistAmount(row)) await refuse()
  },

  /** For a picked line that is confirmed. */
  async checkAddAssistAmount(row: J4Line, amountField = 'busUnitAmount'): Promise<void> {
    const lacksAmount = row.assistUnitAmount !== null && round(row.assistUnitAmount) === 0
    const hasAssistUnit = Boolean(row.goodsDTO?.hasAssistUnit)
    if (assistIsRequired() && hasAssistUnit && lacksAmount && isAboveZero(row, amountField)) await refuse()
  },

  computeAmountByWeight(weight: number, row: J4Line): number {
    const baseUnits = weight * countValueOf(row.goodsDTO)
    return round(divide(baseUnits, readNumber(row.unitDTO?.value)))
  },

  calcMoney: (field: J4EditedField, value: unknown, row: object): void =>
    calcMoney(field, value, row, store.sysPointSize),

  calcCostMoney: (field: J4EditedField, value: unknown, row: J4CostLine): void =>
    calcCostMoney(field, value, row, store.sysPointSize),
}

/** The rules that the lines of the `j4` bills share; called with a type, it gives an object of its own. */
export const $qyJ4Calculation = Object.assign((type = 'default') => ({ type, ...operations }), operations)

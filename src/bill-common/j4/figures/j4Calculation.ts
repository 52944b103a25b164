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

/** Whether the second amount (`assist…`) that a line's cell shows is missing. */
function lacksAssistAmount({ additional, assistUnit, assistUnitAmount }: J4Line): boolean {
  if (additional?.assistUnit) return round(additional.assistUnitAmount) === 0
  return Boolean(assistUnit) && assistUnitAmount === 0
}

const operations = {
  /** Updates the second amount or the first one after the other was edited. Returns false without a second unit. */
  changeAssistAmount(row: J4Line, amountField: string, edited: 'amount' | 'assistAmount'): boolean {
    if (!assistIsOn() || !row.goodsDTO?.hasAssistUnit) return false
    followAssistAmount(row, amountField, edited, assistRules(), store.sysPointSize)
    return true
  },

  /** Sets the second amount of a new line: 1 where it must be filled in, otherwise 0. */
  setDataAssist(row: J4Line): void {
    if (assistIsOn()) row.assistUnitAmount = assistIsRequired() ? 1 : 0
  },

  /** For a line's cell when a field loses the focus: refuses a missing second amount. */
  async checkAssistAmount(row: J4Line, amountField?: string): Promise<void> {
    const counts = amountField === undefined || isAboveZero(row, amountField)
    if (assistIsRequired() && counts && lacksAssistAmount(row)) await refuse()
  },

  /** For a picker's row that the user leaves: refuses a missing second amount. */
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

/** The rules that the lines of `j4` bills share. Calling it with a type returns an object of one's own. */
export const $qyJ4Calculation = Object.assign((type = 'default') => ({ type, ...operations }), operations)

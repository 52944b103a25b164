import type { CloudLineCalculator } from '@/core/state/calculation'
import { repairZero, specRow, type AmountRow, type CellDefinition } from '../line-list/cell'
import { chooseUnit, weighLine } from '../line-list/linePopups'
import { markEdited } from '../lines'
import type { OutBoundLine } from './outBoundLine'

interface OutBoundAmounts<Line> extends Pick<AmountRow<Line>, 'fixedUnit'> {
  calculation: CloudLineCalculator
  /** Changes an amount of 0 to 1; otherwise 0 is allowed. */
  needsAmount?: boolean
}

/** The cell of goods that leave a centre. Their amounts are typed or weighed. */
export function outBoundCell<Line extends OutBoundLine>({
  calculation,
  needsAmount,
  fixedUnit,
}: OutBoundAmounts<Line>) {
  function repair(line: Line): void {
    if (needsAmount) repairZero(line, 'busUnitOutAmount', '数量不能为0!')
    if (!line.goodsDTO?.assistUnitFlag) return
    line.outAssistAmount ??= 1
    repairZero(line, 'outAssistAmount', '辅助数量不能为0!')
  }

  return {
    rows: [
      specRow('规格：'),
      {
        label: '数量：',
        field: 'busUnitOutAmount',
        unit: ({ unitDTO }) => unitDTO?.name,
        fixedUnit,
        changeUnit: async (line) => calculation.changeUnit(line, await chooseUnit(line)),
      },
      {
        label: '辅助数量：',
        field: 'outAssistAmount',
        unit: ({ assistUnit }) => assistUnit,
        shown: ({ assistUnit }) => Boolean(assistUnit),
      },
    ],
    leave(line, _field, before = { ...line }) {
      repair(line)
      if (line.busUnitOutAmount !== before.busUnitOutAmount) calculation.changeAmount(line)
    },
    async weigh(line) {
      line.busUnitOutAmount = calculation.computeAmountByWeight(await weighLine(line), line)
      repair(line)
      markEdited(line)
      calculation.changeAmount(line)
    },
  } satisfies CellDefinition<Line>
}

import { store } from '@/core/state/store'
import { deepCopy } from '@/core/pure/records'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editDays } from './days/editDays'
import { totalOf, type Line, type DishLine } from './record'

/** The cell of a dish with its total portions, which are edited day by day. `take` gets the edited days. */
export const dishCell = (
  isReadOnly: () => boolean,
  take?: (days: Line[], dish: DishLine) => void,
): CellDefinition<DishLine> => ({
  rows: [{ label: '', text: ({ total, unitDTO }) => `${total} ${unitDTO?.name ?? ''}` }],
  async edit(dish) {
    const days = await editDays(deepCopy(dish.days), {
      title: [dish.goodsDTO?.name, dish.unitDTO?.name].join('-'),
      amount: 'foodCount',
      rows: [{ label: '预估销量', field: 'foodCount' }],
      disabled: isReadOnly(),
    })
    Object.assign(dish, { days, total: totalOf(days, store.sysMoneyPointSize) })
    take?.(days, dish)
  },
})

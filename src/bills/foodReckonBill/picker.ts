import { watch } from 'vue'
import { compareDate, getCurrentMonthFirst, getCustomerDateAndTime, newDate } from '@/core/pure/dates'
import { refuseWhileOpen, runSteps } from '@/bill-common/actions'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { tellDeleted } from '@/bill-common/j4/lines/j4Picker'
import { pickDate } from '@/ui/popups/choices'
import { findDishClasses } from '@/bill-common/recipes/dishes'
import { callApi } from '@/server'
import { $qyToast } from '@/ui/messages'
import { asGoods, takePicked, type Line, type Bill, type Header } from './record'

const checkHeader = refuseWhileOpen<Header>([
  { message: '请先选择业务日期!', applies: ({ businessDate }) => !businessDate },
  { message: '请先选择门店!', applies: ({ shopDTO }) => !shopDTO?.id },
])

const midnight = (date: Date) => getCustomerDateAndTime(date, '00:00')

/** Returns the last day of next month. */
const lastDay = (today: Date) => new Date(today.getFullYear(), today.getMonth() + 2, 0)

function acceptsDay(date: Date): boolean {
  const isPast = compareDate(midnight(new Date()), midnight(date), true)
  if (isPast) void $qyToast.top('只能预估当日及以后的日期!')
  return !isPast
}

/** Picks the dishes of one day with their portions. */
const dishPicker = (shopId?: string): PickerDefinition<Line> => ({
  title: '选择菜品',
  classTitle: '全部菜品',
  amount: 'foodCount',
  mayDelete: () => true,
  revives: true,
  fixedUnits: true,
  findClasses: () => findDishClasses(shopId),
  findRows: ({ classId, keyword, start, size, loading }) =>
    callApi<{ foodDTOData?: (Line & { imageUrls?: string[]; spec?: string })[] }>(
      'foodReckonBill.selFoodList',
      {
        loading,
        data: { start, size, paged: true, foodsSmallType: classId || null, shopId, searchText: keyword },
      },
    ).then(({ foodDTOData = [] }) =>
      foodDTOData.map((dish) => {
        const row = asGoods(dish)
        return { ...row, goodsDTO: { ...row.goodsDTO, imageUrls: dish.imageUrls, spec: dish.spec } }
      }),
    ),
  settle: (row) => tellDeleted(row, 'foodCount'),
})

/** Returns a function that asks for a day and its dishes. Adds the ids of picked dishes to `picked`. */
export function useDishPicking(bill: Bill, picked: Set<string>) {
  let day: Date | undefined
  /** The business date that the user chose last; before that, the time at which the screen opened. */
  let lastChosen = Date.now()
  watch(
    () => [bill.header, bill.header.businessDate] as const,
    ([header, date], [before]) => {
      // Ignores a date that came from the server.
      if (header === before && date) lastChosen = date
    },
  )

  return async function addDishes(): Promise<void> {
    await runSteps(bill, [checkHeader])
    const date = await pickDate({
      start: day ?? lastChosen,
      type: 'date',
      mindate: newDate(getCurrentMonthFirst()),
      maxdate: lastDay(new Date()),
      accepts: acceptsDay,
    })
    day = midnight(date)
    const reckonDate = day.getTime()
    const ofDay = bill.lines.filter((line) => line.reckonDate === reckonDate)
    const dishes = await pickGoods(ofDay, dishPicker(bill.header.shopDTO?.id))
    for (const { foodUnitId } of dishes) picked.add(foodUnitId)
    bill.lines = takePicked(bill.lines, dishes, reckonDate)
  }
}

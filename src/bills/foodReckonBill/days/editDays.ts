import { setDate } from '@/core/pure/dates'
import { readNumber } from '@/core/pure/numbers'
import { markEdited, type BillLine } from '@/bill-common/lines'
import { openPopup } from '@/ui/popups/popups'
import DaysPage from './DaysPage.vue'

/** An amount for one day. */
export interface Day extends BillLine {
  reckonDate: number
  assistUnitAmount?: number | string | null
}

export interface DaysOptions<Row extends Day> {
  title: string
  /** The field that the keypad fills. */
  amount: keyof Row & string
  /** The rows of a day. A tap on an amount that can be typed activates the day. */
  rows: readonly { label: string; field: keyof Row & string }[]
  disabled?: boolean
  changeAmount?(row: Row): unknown
  changeAssist?(row: Row): unknown
  /** Called before the user leaves a day. If it fails, the day stays active. */
  check?(row: Row): unknown
  /** True: going back checks the active day, too. */
  checksBack?: boolean
}

/**
 * Lets the user type an amount for each day, sorted by date, and returns the days when they are saved. Edits the
 * given records: pass copies.
 */
export async function editDays<Row extends Day>(days: Row[], options: DaysOptions<Row>): Promise<Row[]> {
  const sorted = [...days].sort((one, other) => one.reckonDate - other.reckonDate)
  // The keypad shows the name of the goods, so the date takes its place.
  const rows = sorted.map((day) => ({
    ...day,
    [options.amount]: readNumber(day[options.amount]),
    goodsDTO: { ...day.goodsDTO, name: setDate(day.reckonDate) },
  }))
  const before = new Map(sorted.map(({ uuid, goodsDTO }) => [uuid, goodsDTO]))
  const edited = await openPopup(DaysPage, {
    days: rows,
    options: {
      ...options,
      changeAmount(row: Row) {
        options.changeAmount?.(row)
        markEdited(row)
      },
      changeAssist(row: Row) {
        options.changeAssist?.(row)
        markEdited(row)
      },
    } as object as DaysOptions<Day>,
  })
  return edited.map((day) => ({ ...day, goodsDTO: before.get(day.uuid) })) as Day[] as Row[]
}

import { setDate } from '@/core/pure/dates'
import { readNumber } from '@/core/pure/numbers'
import { markEdited, type BillLine } from '@/bill-common/lines'
import { openPopup } from '@/bill-common/popups/popups'
import DaysPage from './DaysPage.vue'

/** One amount for one day. */
export interface Day extends BillLine {
  reckonDate: number
  assistUnitAmount?: number | string | null
}

export interface DaysOptions<Row extends Day> {
  title: string
  /** The field that the keypad fills. */
  amount: keyof Row & string
  /** What is shown of a day. A tap on the amounts that the keypad fills leads to it. */
  rows: readonly { label: string; field: keyof Row & string }[]
  disabled?: boolean
  changeAmount?(row: Row): unknown
  changeAssist?(row: Row): unknown
  /** Before a day is left. When it fails, the day stays active. */
  check?(row: Row): unknown
  /** Going back leaves the active day, too; otherwise it leaves everything as it stands. */
  checksBack?: boolean
}

/**
 * Lets the user type an amount for each day, in their order, and gives the days back when they are saved.
 * It works on the records that it is given: hand it copies.
 */
export async function editDays<Row extends Day>(days: Row[], options: DaysOptions<Row>): Promise<Row[]> {
  const sorted = [...days].sort((one, other) => one.reckonDate - other.reckonDate)
  // The keypad names what it fills as goods.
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

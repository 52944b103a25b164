import { ref } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { pickGoods } from '../goods-picker/pickGoods'
import type { ClassQuery } from '../goods-picker/useClassedList'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { refuse } from '../refuse'
import { createTicks, type TickedRow, type TickRules } from './ticks'

type Shared =
  'title' | 'findClasses' | 'findRows' | 'changeAmount' | 'changeAssist' | 'changeBom' | 'leave' | 'settings'

export interface TickedPicker<Row extends TickedRow>
  extends TickRules<Row>, Pick<PickerDefinition<Row>, Shared> {
  /** The message for a ticked row without an amount; "请填写数量!" by default. */
  emptyAmount?: string
  /** Buttons that tick all rows that they find, in place of the ticked ones. The first one can be undone. */
  bulk?: readonly {
    text: string
    find(query: Pick<ClassQuery, 'classId' | 'keyword'>): Promise<Row[]>
  }[]
  /** Looks up a scanned code. The first row that it returns is ticked, and only the returned rows are listed. */
  scan?(code: string, ticked: readonly Row[]): Promise<Row[]>
  /** Uses the ticked rows before the page closes. When it fails, they are still there. */
  take?(ticked: Row[]): unknown
}

/** Lets the user tick goods, products or dishes, with or without an amount, and returns the ticked rows. */
export async function pickTicked<Row extends TickedRow>({
  keyOf,
  amount,
  keepsEmptied,
  emptyAmount = '请填写数量!',
  bulk = [],
  scan,
  take,
  ...definition
}: TickedPicker<Row>): Promise<Row[]> {
  const ticks = createTicks<Row>({ keyOf, amount, keepsEmptied })
  const isBulk = ref(false)

  return pickGoods<Row>([], {
    ...definition,
    ticks,
    amount: (amount ?? '') as keyof Row & string,
    mayDelete: () => true,
    fixedUnits: true,
    changeUnit: () => {},
    changeAmount(row) {
      definition.changeAmount?.(row)
      ticks.follow(row)
    },
    changeAssist(row) {
      const amountIn = () => amount && readNumber(row[amount])
      const before = amountIn()
      definition.changeAssist?.(row)
      // A second amount that changes nothing else leaves the tick as the user has set it.
      if (amountIn() !== before) ticks.follow(row)
    },
    check() {
      if (ticks.lacksAmount()) refuse(emptyAmount)
      if (!ticks.lines.length) refuse('请选择品项!', 'fail')
    },
    take: () => take?.([...ticks.lines]),
    buttons(list) {
      const [first, ...others] = bulk.map(({ text, find }) => ({
        text,
        async run() {
          const rows = await find(list)
          // A page may have arrived meanwhile.
          ticks.replace(rows, list.data)
          isBulk.value = true
        },
      }))
      const undo = {
        text: '取消全选',
        run() {
          ticks.replace([], list.data)
          isBulk.value = false
        },
      }
      return first ? [isBulk.value ? undo : first, ...others] : []
    },
    scan:
      scan &&
      (async (code, ticked) => {
        const [first, ...others] = await scan(code, ticked)
        return first && [ticks.add(first), ...others]
      }),
  })
}

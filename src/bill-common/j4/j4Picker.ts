import { readNumber } from '@/core/pure/numbers'
import { $qyHttp, userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { findEntries } from '../findEntries'
import type { GoodsClass } from '../goods-picker/useClassedList'
import type { PickerDefinition, PickerQuery } from '../goods-picker/usePicker'
import type { BillLine, LineUnit } from '../lines'
import { assistFromRow, assistToRow, roundAssist, typeAssistAmount } from './assistAmount'

const { checkAddAssistAmount, setDataAssist } = $qyJ4Calculation

/** What the picker needs of the family's `j4LineMoney`. */
interface PickerMoney<Line> {
  followAmount(row: Line): void
  changeAmount(row: Line): void
  changeUnit(row: Line, unit: LineUnit): void
  /** What a typed second amount makes of the first one, where the usual rule doesn't hold. */
  followAssist?(row: Line): void
}

interface J4Picker<Line extends BillLine>
  extends
    Omit<
      PickerDefinition<Line>,
      'findClasses' | 'findRows' | 'changeAmount' | 'changeAssist' | 'changeUnit' | 'mayDelete' | 'settle'
    >,
    Partial<Pick<PickerDefinition<Line>, 'mayDelete' | 'settle' | 'changeUnit'>> {
  money: PickerMoney<Line>
  /** The organisation, or warehouse, whose classes are offered; the user's own organisation without it. */
  classesOf?: string
  /** Where pages of goods come from. They are asked for by POST, unless `isGet`. */
  url: string
  isGet?: boolean
  /** The operation, where the address has several. */
  m?: string
  /** The key under which rows are answered; "billAndDetails" without it. */
  rowsKey?: string
  /** What a request holds beside the page. */
  body: object
  /** How a request names the chosen class. */
  classField: string
  /** What a search without a text sends for it; null without it. */
  noText?: ''
  /** How it names a big class, where these can be chosen. */
  bigClassField?: string
  /** Completes a row as it arrives. */
  prepareRow?(row: Line): Line
  /** Lines hold the second amount in their further record. */
  assistIsAside?: boolean
  /** A picked line that is set to 0 is named as deleted. */
  tellsDeleted?: boolean
}

/** Names a picked line that was set to 0, and so is deleted. */
export function tellDeleted<Line extends BillLine>(row: Line, amount: keyof Line & string): void {
  const isPicked = row.id || row.changeType === 'add'
  if (isPicked && readNumber(row[amount]) === 0) void $qyToast.top(`删除已选品项${row.goodsDTO?.name ?? ''}`)
}

/** Goods as they are offered, in the form of a picker's row: the second amount stands beside the first. */
export function offeredRow<Line extends BillLine>(line: Line): Line {
  const row = assistToRow(line)
  setDataAssist(row)
  return row
}

/** The goods picker of an on-premises bill: amounts, second amounts and moneys follow one another. */
export function j4Picker<Line extends BillLine>({
  money,
  classesOf,
  url,
  isGet,
  m,
  rowsKey = 'billAndDetails',
  body,
  classField,
  noText,
  bigClassField,
  prepareRow = (row) => row,
  assistIsAside,
  tellsDeleted,
  settle,
  handBack = (line) => line,
  ...definition
}: J4Picker<Line>): PickerDefinition<Line> {
  const { amount } = definition

  function find({ classId, isBigClass, keyword, loading, ...paging }: PickerQuery) {
    const field = isBigClass && bigClassField ? bigClassField : classField
    const data = {
      ...paging,
      paged: true,
      // Where the field goes by the kind of class, all goods have none.
      [field]: classId || (bigClassField ? undefined : null),
      searchText: keyword || (noText ?? null),
      ...body,
    }
    type Answer = Partial<Record<string, Line[]>>
    return isGet
      ? $qyHttp.requestGet<Answer>({ url, data: { ...data, m }, loading })
      : $qyHttp.requestPost<Answer>({ url, data, loading, reads: true, query: { m } })
  }

  return {
    mayDelete: () => true,
    bigClasses: Boolean(bigClassField),
    findClasses: () => findEntries<GoodsClass>('goodsTypes', userUrl('/goodTypes', classesOf)),
    findRows: (query) =>
      find(query).then(({ [rowsKey]: rows = [] }) =>
        rows.map((answered) => {
          const row = assistIsAside ? assistToRow(answered) : answered
          setDataAssist(row)
          return prepareRow(row)
        }),
      ),
    changeUnit: (row, unit) => money.changeUnit(row, unit),
    changeAmount: (row) => money.changeAmount(row),
    changeAssist(row) {
      typeAssistAmount(row, amount, money.followAssist && (() => money.followAssist?.(row)))
      money.followAmount(row)
    },
    leave: (row, toSearch) => toSearch || checkAddAssistAmount(row, amount),
    settle(row) {
      roundAssist(row)
      money.followAmount(row)
      settle?.(row)
      if (tellsDeleted) tellDeleted(row, amount)
    },
    takeIn: assistIsAside ? assistToRow : undefined,
    handBack: (line) => handBack(assistIsAside ? assistFromRow(line) : line),
    ...definition,
  }
}

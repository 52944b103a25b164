import { readNumber } from '@/core/pure/numbers'
import { $qyHttp, userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { findEntries } from '../../findEntries'
import type { ClassQuery, GoodsClass } from '../../goods-picker/useClassedList'
import type { PickerDefinition } from '../../goods-picker/usePicker'
import type { BillLine, LineUnit } from '../../lines'
import { assistFromRow, assistToRow, roundAssist, typeAssistAmount } from '../figures/assistAmount'

const { checkAddAssistAmount, setDataAssist } = $qyJ4Calculation

/** The functions of the family's `j4LineMoney` that the picker needs. */
interface PickerMoney<Line> {
  followAmount(row: Line): void
  changeAmount(row: Line): void
  changeUnit(row: Line, unit: LineUnit): void
  /** Works out the amount from a typed second amount, where the usual rule doesn't apply. */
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
  /** Id of the organisation or warehouse whose classes are offered; by default the user's own organisation. */
  classesOf?: string
  /** Address of the pages of goods, which are requested by POST unless `isGet` is set. */
  url: string
  isGet?: boolean
  /** The operation's `m`, where the address has several. */
  m?: string
  /** The key that holds the rows in answers; "billAndDetails" by default. */
  rowsKey?: string
  /** Further fields of the request. */
  body: object
  /** The request's field for the chosen class. */
  classField: string
  /** The value that a search without a text sends; null by default. */
  noText?: ''
  /** The request's field for a chosen big class, where big classes can be chosen. */
  bigClassField?: string
  /** Completes a row from the server. */
  prepareRow?(row: Line): Line
  /** Lines hold the second amount in `additional`. */
  assistIsAside?: boolean
  /** Tells the user when a picked line is set to 0, which deletes it. */
  tellsDeleted?: boolean
}

/** Tells the user that a picked line was set to 0 and is deleted. */
export function tellDeleted<Line extends BillLine>(row: Line, amount: keyof Line & string): void {
  const isPicked = row.id || row.changeType === 'add'
  if (isPicked && readNumber(row[amount]) === 0) void $qyToast.top(`删除已选品项${row.goodsDTO?.name ?? ''}`)
}

/** Turns offered goods into a picker's row, which holds the second amount itself. */
export function offeredRow<Line extends BillLine>(line: Line): Line {
  const row = assistToRow(line)
  setDataAssist(row)
  return row
}

/** The goods picker of an on-premises bill. It keeps amounts, second amounts and moneys in step. */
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

  function find({ classId, isBigClass, keyword, loading, ...paging }: ClassQuery) {
    const field = isBigClass && bigClassField ? bigClassField : classField
    const data = {
      ...paging,
      paged: true,
      // For all goods, pickers with big classes leave the field out, and the others send null.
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

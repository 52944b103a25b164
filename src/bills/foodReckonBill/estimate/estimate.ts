import { toFixedParseNumber, readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { roundAssist } from '@/bill-common/j4/figures/assistAmount'
import { giveKeys, type BillLine, type LineGoods } from '@/bill-common/lines'
import type { ChangedLine } from '@/bill-common/versions/merge'
import { mergeLine } from '@/bill-common/versions/mergeLine'
import type { Versions } from '@/bill-common/versions/sides'
import { tellLines } from '@/bill-common/versions/told'
import { $qyHttp, shopUrl, type RequestFlags } from '@/server'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { editDays, type Day } from '../days/editDays'

/** The need for raw material on one day: the server's estimate, and the kitchen's own. */
export interface GoodsDay {
  reckonDate: number
  goodsCount?: number
  customizeCount?: number | string
  assistGoodsCount?: number
  assistCustomizeCount?: number | string | null
  house?: Named
  changeType?: 'edit'
}

export interface RawGoods {
  goods: LineGoods & { assistUnit?: string; hasAssistUnit?: boolean }
  unit?: { name?: string; value?: number }
  /** The warehouse that orders the goods. */
  house?: Named
  /** The server's remark on the estimate. */
  abnormalInfo?: string
  details: GoodsDay[]
}

/** The server sends no days for goods that aren't needed. */
type SentGoods = Omit<RawGoods, 'details'> & { details?: GoodsDay[] | null }

/** Raw material in the form that cells and searches expect. */
export interface RawLine extends BillLine {
  raw: RawGoods
  checked?: boolean
}

const round = (value: unknown) => toFixedParseNumber(readNumber(value), store.sysPointSize)

export const sumOf = ({ details }: RawGoods, field: keyof GoodsDay): number =>
  round(details.reduce((sum, day) => sum + round(day[field]), 0))

export const hasAssistUnit = ({ goods }: RawGoods): boolean =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && goods.assistUnit && goods.hasAssistUnit)

interface TypedDay extends Day, Omit<GoodsDay, 'changeType'> {
  place: number
}

const { changeAssistAmount, checkAddAssistAmount } = $qyJ4Calculation

/** Lets the user type his own amounts. Only these change in the server's records. */
export async function editRaw({ raw }: RawLine): Promise<void> {
  const { goods, unit } = raw
  const days: TypedDay[] = raw.details.map((day, place) => ({
    ...deepCopy({ ...day, changeType: undefined }),
    // The id makes an edit mark the day as changed.
    ...{ id: String(place), uuid: String(place), place },
    goodsDTO: goods,
    unitDTO: unit,
    assistUnitAmount: day.assistCustomizeCount,
  }))
  const assistRows = [
    { label: '系统预估辅助用量', field: 'assistGoodsCount' },
    { label: '自定义辅助用量', field: 'assistUnitAmount' },
  ] as const
  const edited = await editDays(days, {
    title: [goods.name, unit?.name].join('-'),
    amount: 'customizeCount',
    rows: [
      { label: '系统预估用量', field: 'goodsCount' },
      { label: '自定义预估用量', field: 'customizeCount' },
      ...(hasAssistUnit(raw) ? assistRows : []),
    ],
    changeAmount: (day) => changeAssistAmount(day, 'customizeCount', 'amount'),
    changeAssist: (day) => changeAssistAmount(day, 'customizeCount', 'assistAmount'),
    check: (day) => checkAddAssistAmount(day, 'customizeCount'),
    checksBack: true,
  })
  edited.forEach(roundAssist)
  for (const { place, changeType, customizeCount, assistUnitAmount } of edited) {
    const day = raw.details[place]
    if (!day || !changeType) continue
    Object.assign(day, { customizeCount, changeType: 'edit' })
    if (hasAssistUnit(raw)) day.assistCustomizeCount = assistUnitAmount
  }
  raw.details.sort((one, other) => one.reckonDate - other.reckonDate)
}

/** Sets the warehouse that orders the goods, for all days. */
export function setHouse({ raw }: RawLine, house: Named): void {
  raw.house = house
  for (const day of raw.details) Object.assign(day, { house, changeType: 'edit' })
}

const isChanged = ({ changeType }: GoodsDay) => changeType !== undefined
export const hasChanges = (lines: readonly RawLine[]) => lines.some(({ raw }) => raw.details.some(isChanged))

/**
 * Adds what others have changed since `read` to the days that the user has changed, so that saving a day with a new
 * warehouse doesn't put back its amount. Returns names for what both have changed: there the user's values stay. `sent`
 * is what a save without an answer may have stored.
 */
export function joinEstimates(
  lines: readonly RawLine[],
  { read, sent = read, theirs }: Omit<Versions<readonly RawLine[]>, 'mine'>,
): string[] {
  const figures = { amounts: ['customizeCount', 'assistCustomizeCount'] }
  const keyOf = ({ goods }: RawGoods, { reckonDate }: GoodsDay) => `${goods.id} ${reckonDate}`
  const byKey = (version: readonly RawLine[]) =>
    new Map(version.flatMap(({ raw }) => raw.details.map((day) => [keyOf(raw, day), day])))
  const [before, last, now] = [byKey(read), byKey(sent), byKey(theirs)]
  const changes = lines.flatMap(({ raw }) =>
    raw.details.filter(isChanged).map((day) => {
      const key = keyOf(raw, day)
      const versions = {
        mine: day,
        read: before.get(key) ?? day,
        sent: last.get(key),
        theirs: now.get(key) ?? day,
      }
      const { line, contested } = mergeLine(versions as object as Versions<BillLine>, { figures })
      Object.assign(day, line)
      const told = { ...versions.theirs, uuid: key, goodsDTO: raw.goods, unitDTO: raw.unit }
      return { line: told, fields: contested }
    }),
  )
  const contested = changes.filter(({ fields }) => fields.length)
  return tellLines(contested as ChangedLine[], figures)
}

/** Stores the changed days. */
export function saveEstimate(billId: string, lines: readonly RawLine[]): Promise<unknown> {
  const userId = store.loginer.loginerId
  return $qyHttp.requestPut({
    url: shopUrl(`/foodReckonBill/${encodeURIComponent(billId)}`),
    query: { m: 'modifyBillAndDetail', userId },
    data: {
      goodsDetailMdf: lines.flatMap(({ raw }) => raw.details.filter(isChanged)),
      accountDTO: { id: userId },
    },
  })
}

/** Finds the raw materials that the dishes of a forecast need. */
export const findEstimate = (billId: string, flags?: RequestFlags): Promise<RawLine[]> =>
  findEntries<SentGoods>(
    'foodDTOData',
    shopUrl(`/foodReckonBill/${encodeURIComponent(billId)}`),
    { m: 'goodsDetailByPage' },
    flags,
  ).then((entries) =>
    giveKeys(
      entries.map(({ details, ...goods }) => ({
        uuid: '',
        raw: { ...goods, details: details ?? [] },
        goodsDTO: goods.goods,
      })),
    ),
  )

import { ref } from 'vue'
import { newLineKey } from '@/core/pure/keys'
import { isEqualNumberString, readNumber } from '@/core/pure/numbers'
import { asList, deepCopy, sameRecord } from '@/core/pure/records'
import { useClassedList, type GoodsClass } from '@/bill-common/goods-picker/useClassedList'
import { completeGoods, isLive } from '@/bill-common/lines'
import { haveSameAmounts } from '@/bill-common/versions/figures'
import { callApi, type RequestFlags } from '@/server'
import { newCountPad } from './countPad'
import { count, countFigures, hasTwoUnits, numberAdded } from './counting'
import type { CountField, Bill, Header, Line } from './family'

/** A row of the picker. Its amounts are loaded when it is ticked or counted. */
export interface CountedGoods extends Line {
  isLoaded?: boolean
}

export const isSameGoods = (one: Line, other: Line) => one.goodsDTO?.id === other.goodsDTO?.id

/** Finds the book amounts and the units of goods in the bill's warehouse. */
export const findLineData = (header: Header, { goodsDTO }: Line, flags: RequestFlags = {}) =>
  callApi<Line[]>('centerCheckBill4cld.getItemDetaiData', {
    ...flags,
    data: { billId: header.id, houseId: header.houseDTO?.id, itemId: goodsDTO?.id },
  }).then((lines) => asList(lines)[0])

/** The number of rows whose data is loaded ahead: enough for a quick user, even if each answer takes a second. */
const AHEAD = 3

const countFields = [
  'busFactAmount1',
  'busFactAmount2',
  'assistFactAmount',
  'busDiffAmount',
  'busDiffAmount2',
  'assistDiffAmount',
] as const

/** Returns the line that a row of the picker is stored in; undefined if the bill doesn't have its goods. */
function lineFor(lines: readonly Line[], row: Line): Line | undefined {
  const ofGoods = lines.filter((line) => isLive(line) && isSameGoods(line, row))
  return ofGoods.find(({ id }) => id === row.id) ?? ofGoods[0]
}

/** Adds picked goods to the lines of a bill. Goods that the bill has already get the new counts in their line. */
export function joinGoods(held: readonly Line[], picked: readonly CountedGoods[]): Line[] {
  const lines = [...held]
  const added: Line[] = []
  for (const { checked: _tick, isLoaded: _mark, ...row } of picked) {
    const line = lineFor(lines, row)
    if (line) {
      const counts = Object.fromEntries(countFields.map((field) => [field, row[field]]))
      lines[lines.indexOf(line)] = { ...line, ...counts, changeType: 'edit' }
    } else {
      added.push({ ...row, id: undefined, changeType: 'add' })
    }
  }
  numberAdded(held, added)
  return [...lines, ...added]
}

/**
 * Lists the goods that can join a bill: those of its stocktake plan, or others beyond it. The bill's own lines are
 * included, ticked and with their counts.
 */
export function useGoods({ header, lines }: Bill, beyondPlan: boolean) {
  const places = { billId: header.id, houseId: header.houseDTO?.id }
  const plan = { checkType: header.checkTypeDTO?.id, rdcId: header.rdcDTO?.id }
  const checkWay = header.groupFlag

  const picked = ref<CountedGoods[]>(deepCopy([...lines]))
  const before = deepCopy(picked.value)
  /** The counts that the user has seen or typed here. */
  const known: Line[] = [...before]

  /** Searches by key: a bill counted by batch has several lines of the same goods. */
  const placeOf = (row: CountedGoods) => picked.value.findIndex(({ uuid }) => uuid === row.uuid)
  const isOnBill = (row: CountedGoods) => lines.some((line) => isLive(line) && isSameGoods(line, row))

  function rowFor(row: CountedGoods): CountedGoods {
    const held = picked.value.find((line) => isLive(line) && isSameGoods(line, row))
    if (held) {
      return Object.assign(held, { checked: true, isLoaded: true, goodsDTO: completeGoods(held, row) })
    }
    return { ...row, ...(row.assistUnit && { assistFactAmount: 0 }), uuid: newLineKey(), checked: false }
  }

  const list = useClassedList<CountedGoods>({
    findClasses() {
      const call = beyondPlan
        ? callApi<{ goodsTypes: GoodsClass[] }>('centerCheckBill4cld.getSuperadditionItemClass', {
            data: { ...places, checkWay },
          })
        : callApi<{ goodsTypes: GoodsClass[] }>('centerCheckBill4cld.getItemClass', {
            data: { ...places, ...plan },
          })
      return call.then(({ goodsTypes }) => goodsTypes)
    },
    findRows({ classId, keyword, start, size, loading }) {
      const operation = beyondPlan ? 'getSuperadditionItemByClass' : 'getItemByClass'
      const query = { start, size, paged: true, goodsTypeId: classId || null, searchText: keyword }
      return callApi<CountedGoods[]>(`centerCheckBill4cld.${operation}`, {
        loading,
        data: { ...query, ...plan, ...places, checkWay },
      })
    },
    rowFor,
  })

  /** The data of rows that the user may move on to, by their keys; undefined while it is on its way. */
  const ahead = new Map<string, Line | undefined>()

  function loadAhead(row: CountedGoods): void {
    const place = list.data.findIndex(({ uuid }) => uuid === row.uuid) + 1
    for (const next of list.data.slice(place, place + AHEAD)) {
      const { uuid, isLoaded } = next
      if (isLoaded || ahead.has(uuid)) continue
      ahead.set(uuid, undefined)
      findLineData(header, next, { loading: false, autoErrorMsg: false }).then(
        (data) => ahead.set(uuid, data),
        () => ahead.delete(uuid),
      )
    }
  }

  async function load(row: CountedGoods, known?: Line): Promise<void> {
    if (row.isLoaded) return
    const { uuid } = row
    Object.assign(row, known ?? (await findLineData(header, row)), { uuid, isLoaded: true })
  }

  /**
   * Completes the row that the user moves on to. Its data should be here already: a request would cover the keypad, and
   * swallow the first digits of a quick user.
   */
  async function prepare(row: CountedGoods): Promise<void> {
    loadAhead(row)
    await load(row, ahead.get(row.uuid))
  }

  function pick(row: CountedGoods): void {
    row.checked = true
    if (placeOf(row) < 0) picked.value.push(row)
  }

  /** Prefills the counts with the book amounts, except for goods on the bill: there a 0 may be a real count. */
  function takeBookAmounts(row: CountedGoods): void {
    if (isOnBill(row)) return
    const isUncounted = (counted: unknown, booked: number) => isEqualNumberString(counted, 0) && booked > 0
    const take = (field: 'busFactAmount1' | 'busFactAmount2', booked: number) => {
      if (!isUncounted(row[field], booked)) return
      count(row, field, booked)
      pick(row)
    }
    take('busFactAmount1', readNumber(row.busBillAmount1))
    if (hasTwoUnits(row)) take('busFactAmount2', readNumber(row.busBillAmount2))
    const assist = readNumber(row.assistBillAmount)
    if (row.assistUnit && isUncounted(row.assistFactAmount, assist)) row.assistFactAmount = assist
  }

  const pad = newCountPad({ prepare, counted: pick, atEnd: list.awaitMore })

  return {
    list,
    pad,

    /**
     * Ticks a row and loads its amounts. If they can't be loaded, the row can't join the bill and loses its tick. Goods
     * on the bill keep their tick: this page deletes nothing.
     */
    async tick(row: CountedGoods): Promise<void> {
      if (isOnBill(row)) return
      row.checked = !row.checked
      if (!row.checked) {
        const place = placeOf(row)
        if (place >= 0) picked.value.splice(place, 1)
        return
      }
      await load(row).catch((failure: unknown) => {
        row.checked = false
        throw failure
      })
      pick(row)
    },

    async countRow(row: CountedGoods, field: CountField): Promise<void> {
      loadAhead(row)
      await load(row)
      takeBookAmounts(row)
      await pad.open(row, field)
    },

    isChanged: () => !sameRecord(before, picked.value),

    /** The ticked goods with their counts, to notice unsaved work. */
    counts: () => picked.value.map((row) => [row.uuid, ...countFields.map((field) => row[field])]),

    /** Returns, once, the lines of the picked goods that others have counted meanwhile. */
    takeNews(held: readonly Line[], rows: readonly CountedGoods[]): Line[] {
      known.push(...deepCopy([...rows]))
      const isKnown = (line: Line) =>
        known.some((one) => isSameGoods(one, line) && haveSameAmounts(one, line, countFigures))
      const news = rows.flatMap((row) => lineFor(held, row) ?? []).filter((line) => !isKnown(line))
      known.push(...deepCopy(news))
      return news
    },

    /** Returns what to store: new goods, and lines of the bill that were counted here. */
    picked: (): CountedGoods[] => {
      const untouched = new Set(before.map(({ uuid }) => uuid))
      return picked.value.filter(({ uuid, changeType }) => changeType === 'edit' || !untouched.has(uuid))
    },
  }
}

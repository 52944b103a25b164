import { reactive, watch } from 'vue'
import { lookupRow, type ShowRow } from '@/bill-common/rows/rows'
import { store } from '@/core/state/store'
import { callApi } from '@/server'
import { $qyToast, runAction } from '@/ui/messages'
import type { Bill, Header } from './record'

// Which of the two warehouses the user manages decides whether the goods come in or go out, and who audits.

/** What follows from the two warehouses of a bill. */
export interface Pair {
  /** The direction can't be chosen. */
  isFixed: boolean
  /** The user may audit the bill as it was read, take the audit back, and check it again. */
  mayAudit: boolean
}

export const newPair = (): Pair => reactive({ isFixed: true, mayAudit: false })

const entry = (code: string, id: string | number, name: string) => ({
  ...{ code, id, name },
  pinYin: null,
  updateIndicator: 'Append',
  disabledFlag: true,
})

/** The server takes them for new bills with numbers, for stored ones with texts. */
const directionsFor = ({ id }: Header) => [entry('0', id ? '0' : 0, '调入'), entry('1', id ? '1' : 1, '调出')]

/** By status: "0" the user manages neither warehouse, "1" that of arrival, "2" the other one, "3" both. */
const directionOf: Partial<Record<string, string>> = { '1': '0', '2': '1', '3': '0' }

function findStatus({ inHouseDTO, outHouseDTO }: Header): Promise<string | undefined> {
  const houseIds = `${inHouseDTO?.id},${outHouseDTO?.id}`
  return callApi<{ shops?: { pinYin?: string }[] }>('insideMoveBill.getHouseManagedStatus', {
    data: { m: 'selHouseManagedStatus', houseIds },
  }).then(({ shops }) => shops?.[0]?.pinYin)
}

const hasBoth = ({ inHouseDTO, outHouseDTO }: Header) => Boolean(inHouseDTO?.id && outHouseDTO?.id)

const isSamePair = (one: Header, other: Header) =>
  one.inHouseDTO?.id === other.inHouseDTO?.id && one.outHouseDTO?.id === other.outHouseDTO?.id

/**
 * Who audits is the server's setting: whoever manages a warehouse, that of departure, that of arrival, or the
 * side that has not made the bill. Nobody knows with another setting.
 */
export function auditRight(way: unknown, status: string, direction?: string): boolean | undefined {
  const rules: Partial<Record<string, readonly string[]>> = {
    '0': ['1', '2', '3'],
    '1': ['2', '3'],
    '2': ['1', '3'],
    '3': ['3', ...(direction === '1' ? ['1'] : []), ...(direction === '0' ? ['2'] : [])],
  }
  return rules[String(way)]?.includes(status)
}

/** After each reading of a bill. */
export function followPair(bill: Bill, pair: Pair): void {
  watch(
    () => bill.readings,
    (reading) => {
      const { header } = bill
      const direction = directionsFor(header).find(({ code }) => code === header.insideMoveType)
      bill.takeStored({ houseManageDTO: direction ?? {} })
      if (!hasBoth(header)) return
      void runAction(async () => {
        const status = await findStatus(header)
        if (status === undefined || bill.readings !== reading) return
        if (status in { ...directionOf, '0': '' }) pair.isFixed = status !== '3'
        const way = store.systemParams.sysInsideMoveBillCheckWay
        pair.mayAudit = auditRight(way, status, header.insideMoveType) ?? pair.mayAudit
      })
    },
  )
}

/** After the choice of a warehouse: a pair of which the user manages neither loses it again. */
export async function checkPair(
  header: Header,
  chosen: 'inHouseDTO' | 'outHouseDTO',
  pair: Pair,
): Promise<void> {
  if (!hasBoth(header)) return
  const asked = { ...header }
  const status = await findStatus(header)
  if (status === undefined || !isSamePair(header, asked)) return
  header.houseManageDTO = entry('', '', '')
  if (status === '0') {
    header[chosen] = {}
    void $qyToast.top('调出仓库和调入仓库必须管辖其中之一！')
    return
  }
  const direction = directionsFor(header).find(({ code }) => code === directionOf[status])
  if (direction) {
    Object.assign(header, { houseManageDTO: direction, insideMoveType: direction.code })
    pair.isFixed = status !== '3'
  }
}

export function forgetDirection(header: Header, pair: Pair): void {
  Object.assign(header, { insideMoveType: '', houseManageDTO: {} })
  pair.isFixed = true
}

/** A direction that follows from the warehouses looks like one that can be chosen. */
export function directionRow(pair: Pair): ShowRow<Header> {
  const row = lookupRow<Header>({
    label: '调拨类型',
    field: 'houseManageDTO',
    title: '调拨类型',
    isShort: true,
    find: async (_keyword, header) => directionsFor(header),
    after: (header, direction) => (header.insideMoveType = String(direction.id)),
  })
  return { ...row, tap: (header) => (pair.isFixed ? undefined : row.tap?.(header)) }
}

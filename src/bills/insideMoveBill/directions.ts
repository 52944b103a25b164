import { reactive, watch } from 'vue'
import { isLost } from '@/core/pure/envelope'
import { currentScreen } from '@/core/router'
import { lookupRow, type ShowRow } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { callApi, handleApiError, type RequestFlags } from '@/server'
import { untilAnswered } from '@/bill-common/untilAnswered'
import { $qyToast, runAction } from '@/ui/messages'
import type { Bill, Header } from './record'

/** The direction of a transfer and the right to audit it depend on which of its two warehouses the user manages. */
export interface Pair {
  /** True: the user can't choose the direction. */
  isFixed: boolean
  /** True: the user may audit the stored bill, undo the audit, and check it again. */
  mayAudit: boolean
}

export const newPair = (): Pair => reactive({ isFixed: true, mayAudit: false })

const entry = (code: string, id: string | number, name: string) => ({
  ...{ code, id, name },
  pinYin: null,
  updateIndicator: 'Append',
  disabledFlag: true,
})

/** New bills need the direction's id as a number, stored ones as a string. */
const directionsFor = ({ id }: Header) => [entry('0', id ? '0' : 0, '调入'), entry('1', id ? '1' : 1, '调出')]

/** The direction by managed warehouse: "1" the receiving one, "2" the issuing one, "3" both. "0" is neither. */
const directionOf: Partial<Record<string, string>> = { '1': '0', '2': '1', '3': '0' }

const quiet: RequestFlags = { loading: false, autoErrorMsg: false }

function findStatus({ inHouseDTO, outHouseDTO }: Header, flags?: RequestFlags): Promise<string | undefined> {
  const houseIds = `${inHouseDTO?.id},${outHouseDTO?.id}`
  return callApi<{ shops?: { pinYin?: string }[] }>('insideMoveBill.getHouseManagedStatus', {
    data: { m: 'selHouseManagedStatus', houseIds },
    ...flags,
  }).then(({ shops }) => shops?.[0]?.pinYin)
}

const hasBoth = ({ inHouseDTO, outHouseDTO }: Header) => Boolean(inHouseDTO?.id && outHouseDTO?.id)

const isSamePair = (one: Header, other: Header) =>
  one.inHouseDTO?.id === other.inHouseDTO?.id && one.outHouseDTO?.id === other.outHouseDTO?.id

/**
 * Returns whether the user may audit. By the server's setting, he must manage either warehouse (0), the issuing one
 * (1), the receiving one (2), or the one of the side that didn't make the bill (3). Undefined for other settings.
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

/** Sets the direction that goods take between the managed warehouses. With both, the user can choose the other one. */
function presetDirection(header: Header, status: string, pair: Pair): void {
  const direction = directionsFor(header).find(({ code }) => code === directionOf[status])
  if (!direction) return
  Object.assign(header, { houseManageDTO: direction, insideMoveType: direction.code })
  pair.isFixed = status !== '3'
}

/** Updates the direction and the right to audit after each reading of the bill. */
export function followPair(bill: Bill, pair: Pair): void {
  watch(
    () => bill.readings,
    (_reading, _before, onCleanup) => {
      const { header } = bill
      const direction = directionsFor(header).find(({ code }) => code === header.insideMoveType)
      bill.takeStored({ houseManageDTO: direction ?? {} })
      if (!hasBoth(header)) return
      void runAction(async () => {
        // Without an answer, the user could neither audit the bill nor choose the direction. A refusal is shown.
        const ask = () => findStatus(header, quiet)
        const status = await untilAnswered(ask, onCleanup).catch(handleApiError)
        if (status === undefined) return
        if (status in { ...directionOf, '0': '' }) pair.isFixed = status !== '3'
        // A new bill lacks its direction if it was created before the check of its warehouses was answered. With only one
        // managed warehouse, the user couldn't choose it.
        if (!header.insideMoveType && pair.isFixed && bill.isEditable('header'))
          presetDirection(header, status, pair)
        const way = store.systemParams.sysInsideMoveBillCheckWay
        pair.mayAudit = auditRight(way, status, header.insideMoveType) ?? pair.mayAudit
      })
    },
  )
}

/**
 * Checks the warehouse just chosen. If the user manages neither of the two, it is cleared again. After a lost answer the
 * app goes on asking, since nobody can choose the direction before it is known who manages the warehouses.
 */
export async function checkPair(
  header: Header,
  chosen: 'inHouseDTO' | 'outHouseDTO',
  pair: Pair,
): Promise<void> {
  if (!hasBoth(header)) return
  const [asked, screen] = [{ ...header }, currentScreen()]
  const isCurrent = () => isSamePair(header, asked) && currentScreen() === screen
  const askAgain = async () => (isCurrent() ? findStatus(header, quiet) : undefined)
  const status = await findStatus(header).catch((failure: unknown) => {
    if (!isLost(failure)) throw failure
    return untilAnswered(askAgain, () => {}).catch(handleApiError)
  })
  if (status === undefined || !isCurrent()) return
  // Either direction is possible, and the user has chosen one while the answer was awaited.
  if (status === '3' && header.insideMoveType !== asked.insideMoveType) return
  header.houseManageDTO = entry('', '', '')
  if (status === '0') {
    header[chosen] = {}
    void $qyToast.top('调出仓库和调入仓库必须管辖其中之一！')
    return
  }
  presetDirection(header, status, pair)
}

export function forgetDirection(header: Header, pair: Pair): void {
  Object.assign(header, { insideMoveType: '', houseManageDTO: {} })
  pair.isFixed = true
}

/** The row of the direction. If the warehouses decide it, the row looks the same but can't be changed. */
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

import { getCurrentTime, getCustomDate, newDate, setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import type { Header } from './family'

/** The way in which the audit treats uncounted goods, and whether the user may change it, by the server's parameter. */
const uncountedRules: Partial<Record<string, [unCheckItemDoType: number, isOpen: boolean]>> = {
  0: [1, true],
  1: [2, true],
  2: [1, false],
  3: [2, false],
}

/** Returns the moment for which stock is counted: the end of yesterday by default. */
function businessDate(): number {
  const { centerCheck_defaultCurrentDay: day, centerCheck_defaultCurrentTime: time } = store.systemParamsCld
  const date = setDate(getCustomDate(String(day) === '0' ? -1 : 0))
  return newDate(`${date} ${String(time) === '0' ? '23:59:59' : getCurrentTime()}`).getTime()
}

/** Returns the header of a new bill, preset by the parameters of the bill type. */
export function newHeader(): Header {
  const { loginerId, loginerName, loginerShopId, loginerShopName } = store.loginer
  const rule = uncountedRules[String(store.systemParamsCld.centerCheck_unCheckDoWay)] ?? [1, false]
  // The server expects these fields; the app never uses them.
  const unread = { manualCode: '', expressFlag: false, freight: 0 }
  return {
    rdcDTO: { id: loginerShopId, name: loginerShopName },
    houseDTO: {},
    checkTypeDTO: {},
    busUser: { id: loginerId, name: loginerName },
    businessDate: businessDate(),
    billMemo: '',
    unCheckItemDoType: rule[0],
    unCheckItemDoTypeEnable: rule[1],
    groupFlag: 1,
    costType: null,
    businessTypeDTO: { id: '0430_0100_0100', name: '中心盘点单' },
    billState: 0,
    updateIndicator: 'Append',
    ...unread,
  }
}

import { newLineKey } from '@/core/pure/keys'
import { store } from '@/core/state/store'
import type { House } from '@/bill-common/lines'
import type { StockInLine } from './record'

/** A line of scanned goods that the warehouse doesn't have yet, still without an amount. */
export function newLine({ id: _none, ...scanned }: StockInLine, house: House): StockInLine {
  const { goodsDTO, additional, assistUnitAmount } = scanned
  const isAssisted =
    store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit && assistUnitAmount !== null
  return {
    ...scanned,
    uuid: newLineKey(),
    changeType: 'add',
    inHouseDTO: { ...house },
    busUnitInAmount: 0,
    freightMoney: 0,
    additional: isAssisted
      ? { ...additional, assistUnit: goodsDTO.assistUnit, assistUnitAmount }
      : additional,
  }
}

import { newLineKey } from '@/core/pure/keys'
import { store } from '@/core/state/store'
import type { House } from '@/bill-common/lines'
import type { Line } from './record'

/** Goods that are counted in a second unit too have that amount in the line's further record. */
export const withAssist = ({
  goodsDTO,
  additional,
  assistUnitAmount = additional?.assistUnitAmount ?? 0,
}: Line): Line['additional'] =>
  store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit && assistUnitAmount !== null
    ? { ...additional, assistUnit: goodsDTO.assistUnit, assistUnitAmount }
    : additional

/** A line of scanned goods that the warehouse doesn't have yet, still without an amount. */
export const newLine = ({ id: _none, ...scanned }: Line, house: House): Line => ({
  ...scanned,
  uuid: newLineKey(),
  changeType: 'add',
  inHouseDTO: { ...house },
  busUnitInAmount: 0,
  freightMoney: 0,
  additional: withAssist(scanned),
})

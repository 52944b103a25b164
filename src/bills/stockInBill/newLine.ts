import { newLineKey } from '@/core/pure/keys'
import { store } from '@/core/state/store'
import type { House } from '@/bill-common/lines'
import type { Line } from './record'

/** Returns `additional` with the amount in the second unit, for goods that are counted in one. */
const withAssist = ({
  goodsDTO,
  additional,
  assistUnitAmount = additional?.assistUnitAmount ?? 0,
}: Line): Line['additional'] =>
  store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit && assistUnitAmount !== null
    ? { ...additional, assistUnit: goodsDTO.assistUnit, assistUnitAmount }
    : additional

/** Makes a line of scanned goods that are new to the warehouse, with an amount of 0. */
export const newLine = ({ id: _none, ...scanned }: Line, house: House): Line => ({
  ...scanned,
  uuid: newLineKey(),
  changeType: 'add',
  inHouseDTO: { ...house },
  busUnitInAmount: 0,
  freightMoney: 0,
  additional: withAssist(scanned),
})

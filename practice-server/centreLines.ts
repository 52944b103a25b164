/*
 * Builds the lines and the header that the bills of the distribution centre have in common.
 * `centreLine` starts from the result of `pricedLine` and lays the centre's own fields over it;
 * the caller's `more` comes last and so wins over both.
 */
import { centre, warehouses } from './data/organisations'
import { accounts } from './data/people'
import { named } from './data/records'
import { pricedLine, received, round } from './pickLines'
import type { Fields } from './types'

/** The distribution centre's warehouses. */
export const centreHouses = warehouses.filter(({ shopId }) => shopId === centre.id)
export const users = accounts.map(({ id, name }) => named(id, name))

/** A line of goods that the centre requests, orders or receives for one of its warehouses. */
export function centreLine(
  code: string,
  busUnitInAmount: number,
  inHouseDTO = centreHouses[0],
  more: Fields = {},
): Fields {
  // A line's tax of 0.09 leaves here as 9.
  const line = pricedLine(code, busUnitInAmount, received)
  // With a ratio of 10, 25 units give 2.5 second units; goods without a second unit get 0.
  const { assistUnit, assistUnitFlag, assistUnitRatio } = line.goodsDTO as Fields
  return {
    ...line,
    tax: round(Number(line.tax) * 100),
    assistUnit,
    assistUnitFlag,
    inAssistAmount: assistUnit ? round(busUnitInAmount / Number(assistUnitRatio)) : 0,
    inHouseDTO,
    canChangePriceFlag: true,
    ...more,
  }
}

export const centreHeader = {
  rdcDTO: centre,
  busUser: users[1],
  billEmp: '李强',
  billMemo: '',
}

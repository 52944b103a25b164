import { setDateTime } from '@/core/pure/dates'
import { userUrl } from '@/server'
import type { PickerDefinition } from '../../goods-picker/usePicker'
import { findItemUnits } from '../../line-list/linePopups'
import type { BillLine, House, LineUnit } from '../../lines'
import type { Lookup } from '@/ui/popups/lookUp'
import { j4Picker } from './j4Picker'
import { findHouses } from '../lookups'
import { pickScanned } from './pickScanned'

/** A line of goods that leave a warehouse. */
export interface StockLine extends BillLine {
  busUnitOutAmount?: number | string
  batchCode?: string | null
  outHouseDTO?: House | null
  /** 3: the goods were scanned. */
  autoType?: number
  additional?: object | null
}

interface StockPicker<Line extends BillLine> extends Partial<
  Pick<PickerDefinition<Line>, 'findUnits' | 'locks'>
> {
  /** The bill's organisation and date. */
  shopId?: string
  businessDate?: number
  house: House
  money: {
    followAmount(row: Line): void
    changeAmount(row: Line): void
    changeUnit(row: Line, unit: LineUnit): void
  }
  /** Returns the line for a scanned code. */
  readCode(code: string): Promise<Line>
}

/** The lookup of an organisation's warehouses that goods can be taken from. */
export const stockHouses = (shopId?: string): Lookup<House> => ({
  title: '仓库检索',
  find: (keyword) => findHouses(keyword, shopId),
})

/** The picker for goods of one warehouse, used by hand or with the handheld's scanner. */
export function stockPicker<Line extends StockLine>({
  shopId,
  businessDate,
  house,
  money,
  readCode,
  locks,
  findUnits = findItemUnits,
}: StockPicker<Line>): PickerDefinition<Line> {
  const amount = 'busUnitOutAmount'

  const rules = { amount, locks, follow: (line: Line) => money.changeAmount(line) } as const

  return j4Picker<Line>({
    amount,
    money,
    classesOf: shopId,
    url: userUrl('/stockApplyDetails', shopId),
    rowsKey: 'stockApplyBillDetails',
    body: { inId: house.id, orgId: shopId, workDate: setDateTime(businessDate) },
    classField: 'goodsSmallTypeId',
    findUnits,
    locks,
    assistIsAside: true,
    tellsDeleted: true,
    handBack: (line) => ({ ...line, outHouseDTO: { ...house } }),
    scan: async (code, picked) => pickScanned(picked, await readCode(code), rules),
  })
}

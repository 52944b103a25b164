import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { isLive } from '@/bill-common/lines'
import { chooseOne } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'
import { hiddenValue } from '@/core/pure/hiddenValue'
import { readNumber } from '@/core/pure/numbers'
import { findBoms, recipesUrl } from './lookups'
import { isOn, type Bill, type Line } from './record'
import {
  changeOutputUnit,
  followCount,
  followOutput,
  newMaterials,
  refuseLostCount,
  replaceMaterials,
  takeBom,
  withoutAssist,
} from './rules'

/** Restores a deleted line that is picked again, with fresh materials in place of its old ones. */
const revive = (removed: Line, row: Line): Line => ({
  ...removed,
  unitDTO: row.unitDTO,
  price: row.price,
  bomDTO: row.bomDTO,
  bomDetail: replaceMaterials(removed, row.bomDetail ?? []),
  assistUnitAmount: row.assistUnitAmount,
})

/** The output for which a row's money and materials were last calculated. It is undone with the row's other figures. */
const followed = hiddenValue<number | undefined>('followed', () => [])

function follow(row: Line): void {
  const output = readNumber(row.factCount)
  if (followed.read(row) !== output) followOutput(row)
  followed.write(row, output)
}

/** Picks goods that one warehouse can get from materials in another, each with the recipe that the server suggests. */
export function finishedPicker({ header }: Bill): PickerDefinition<Line> {
  const [inId, outId] = [header.inHouseDTO?.id, header.outHouseDTO?.id]

  return j4Picker<Line>({
    title: '选择成品',
    amount: 'factCount',
    money: {
      followAmount: follow,
      changeAmount: followCount,
      changeUnit(row, unit) {
        refuseLostCount(row, unit)
        changeOutputUnit(row, unit)
        followed.write(row, readNumber(row.factCount))
      },
    },
    classesOf: inId,
    url: recipesUrl(header),
    m: 'getFinishGoodsList',
    rowsKey: 'finishGoods',
    body: { shopId: header.shopDTO?.id, inId, outId },
    classField: 'goodsTypeId',
    prepareRow: (row) => ({ ...row, bomDetail: newMaterials(row.bomDetail) }),
    revives: revive,
    takeIn(line) {
      followed.write(line, isLive(line) ? readNumber(line.factCount) : undefined)
      return withoutAssist(line)
    },
    async changeBom(row) {
      takeBom(row, await chooseOne(await whileOnTop(findBoms(header, row))))
      followed.write(row, undefined)
    },
    settle(row) {
      const isNew = !row.id && !row.changeType && readNumber(row.factCount) > 0
      if (isNew && isOn('SysDefaultDate')) row.produceDate = Date.now()
    },
    handBack: nameAssistUnit,
  })
}

export const pickFinished = (bill: Bill): Promise<Line[]> => pickGoods(bill.lines, finishedPicker(bill))

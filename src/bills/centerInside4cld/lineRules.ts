import { readNumber } from '@/core/pure/numbers'
import { asList } from '@/core/pure/records'
import { $qyCalculation } from '@/core/state/calculation'
import { findClasses } from '@/bill-common/cloud/cloudLookups'
import { leaveAmount } from '@/bill-common/cloud/inBoundCell'
import { repairZero, specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLine, weighLine } from '@/bill-common/line-list/linePopups'
import { markEdited } from '@/bill-common/lines'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { show, type Row } from '@/ui/rows/rows'
import { rateFrom } from '@/bill-common/taxes'
import { callApi } from '@/server'
import { centerInside4cld, type Bill, type Header, type Line } from './family'

const calculation = $qyCalculation('centerInside4cld')
const seesMoney = () => centerInside4cld.can('canSeeMoney')

async function changeUnit(line: Line): Promise<void> {
  calculation.changeUnit(line, await chooseUnit(line))
}

async function weigh(line: Line): Promise<void> {
  line.busUnitInAmount = calculation.computeAmountByWeight(await weighLine(line), line)
  markEdited(line)
  repairZero(line, 'busUnitInAmount', '数量不能为0!')
  calculation.changeAmount(line)
}

const editorRows: Row<Line>[] = [
  { ...show('单价', ({ price }) => price), shown: seesMoney },
  { ...show('批次号', ({ batchCode }) => batchCode), shown: seesMoney },
  { ...show('规格', ({ goodsDTO }) => goodsDTO?.spec), shown: seesMoney },
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

/** The cell of a line, in the bill and in the line search. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    specRow('规格：'),
    { label: '数量：', field: 'busUnitInAmount', unit: ({ unitDTO }) => unitDTO?.id, changeUnit },
    {
      label: '辅助数量：',
      field: 'inAssistAmount',
      unit: ({ assistUnit }) => assistUnit,
      shown: ({ assistUnit }) => Boolean(assistUnit),
    },
    { label: '金额：', text: ({ inMoneyWithTax }) => inMoneyWithTax, shown: seesMoney },
  ],
  leave: leaveAmount(calculation),
  edit: (line) => editLine(line, editorRows, !bill.isEditable('editor')),
  weigh: bill.id ? weigh : undefined,
})

/** Goods that can be transferred, as the server lists them; `id` is the id of the goods. */
interface MovableGoods {
  id: string
  name: string
  code: string
  spec: string
  sign: string
  imgUrl?: string
  busUnit: string
  busUnitRatio: number
  busPrice: number
  taxesPrice: number
  taxes: number
  assistUnit?: string
  assistUnitFlag?: boolean
  assistUnitRatio?: number
}

const toRow = (goods: MovableGoods): Line => ({
  uuid: '',
  goodsDTO: {
    id: goods.id,
    imageUrls: goods.imgUrl ? [goods.imgUrl] : [],
    name: goods.name,
    spec: goods.spec,
    code: goods.code,
    pinYin: goods.sign,
  },
  unitDTO: { id: goods.busUnit, name: goods.busUnit, value: goods.busUnitRatio },
  price: goods.busPrice,
  taxPrice: goods.taxesPrice,
  tax: rateFrom(goods.taxes),
  inMoney: 0,
  inMoneyWithTax: 0,
  taxInMoney: 0,
  assistUnit: goods.assistUnit,
  assistUnitFlag: goods.assistUnitFlag,
  assistUnitRatio: goods.assistUnitRatio,
})

export function goodsPicker({ rdcDTO, outStore, inStore, businessDate }: Header): PickerDefinition<Line> {
  const places = { inHouseId: inStore?.id, outHouseId: outStore?.id, busDate: businessDate }

  return {
    amount: 'busUnitInAmount',
    mayDelete: () => centerInside4cld.can('delDetail'),
    unpaged: true,
    findClasses: () => findClasses(rdcDTO?.id),
    findRows: ({ classId, keyword, start, size }) =>
      callApi<MovableGoods[]>(
        'centerInside4cld.getItemList',
        {
          ...places,
          goodsTypeId: classId || undefined,
        },
        {
          data: { start, size, paged: false, goodsTypeId: classId || null, ...places, searchText: keyword },
        },
      ).then((goods) => asList(goods).map(toRow)),
    changeAmount(row) {
      if (row.assistUnitFlag) row.inAssistAmount = readNumber(row.busUnitInAmount)
    },
    changeUnit: (row, unit) => calculation.changeUnit(row, unit),
    settle: (row) => calculation.changeAmount(row),
    handBack: (line) => ({
      ...line,
      id: line.id ?? '',
      inAssistAmount: line.inAssistAmount ?? 1,
      inHouseDTO: { id: inStore?.id },
      outHouseDTO: { id: outStore?.id },
    }),
  }
}

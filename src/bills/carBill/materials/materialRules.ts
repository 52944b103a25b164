import { assistAmountRow, nameAssistUnit, refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { weightRows } from '@/bill-common/j4/lines/lineRows'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { usualAmount, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy } from '@/bill-common/line-list/linePopups'
import { round } from '@/bill-common/round'
import { show, type Row } from '@/ui/rows/rows'
import { forgetExact } from '@/core/pure/exact'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { recipesUrl } from '../lookups'
import { can, type Header, type Line, type MaterialLine } from '../record'
import {
  changeMaterialUnit,
  convertMaterial,
  followCount,
  priceOf,
  refuseLostCount,
  withoutAssist,
} from '../rules'

const editorRows = (audited: boolean): Row<MaterialLine>[] => [
  show('材料编号', ({ goodsDTO }) => goodsDTO?.code),
  show('单价', (line) => (audited ? priceOf(line.factMoney, line) : round(line.referencePrice))),
  show('理论数量', ({ theoryCount }) => theoryCount),
  show('理论金额', ({ theoryMoney }) => theoryMoney),
  show('计划数量', ({ planCount }) => planCount),
  show('计划金额', ({ planMoney }) => planMoney),
  ...weightRows,
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

interface CellOptions {
  /** Makes the line editor read-only. */
  disabled: boolean
  /** Shows the actual unit cost in the editor instead of the reference price. */
  audited?: boolean
}

/** The cell of a material. Its money is recalculated only when the materials are opened again. */
export const materialCell = ({ disabled, audited = false }: CellOptions): CellDefinition<MaterialLine> => ({
  rows: [
    { label: '金额：￥', text: ({ factMoney }) => factMoney },
    {
      ...usualAmount,
      field: 'factCount',
      change(line) {
        forgetExact(line, 'factCount')
        followCount(line)
      },
      changeUnit: async (line) => changeMaterialUnit(line, await chooseUnit(line)),
    },
    assistAmountRow({
      change: (line) => $qyJ4Calculation.changeAssistAmount(line, 'factCount', 'assistAmount'),
    }),
  ],
  leave: (line) => refuseLackingAssist(line),
  edit: (line) => editLineCopy(line, editorRows(audited), { disabled }),
})

/** Picks goods from the material warehouse. A deleted material that is picked again becomes a new line. */
export const materialPicker = (line: Line, header: Header): PickerDefinition<MaterialLine> =>
  j4Picker<MaterialLine>({
    title: '选择材料品项',
    amount: 'factCount',
    money: {
      followAmount: () => {},
      changeAmount: followCount,
      changeUnit(row, unit) {
        refuseLostCount(row, unit)
        convertMaterial(row, unit)
      },
    },
    classesOf: header.outHouseDTO?.id,
    url: recipesUrl(header),
    m: 'getBomGoodsList',
    rowsKey: 'bomGoods',
    body: { shopId: header.shopDTO?.id, inId: header.outHouseDTO?.id, removeIds: line.goodsDTO?.id },
    classField: 'goodsTypeId',
    locks: { removal: () => !can('delDetail') && '当前没有删除品项权限' },
    takeIn: withoutAssist,
    settle(row) {
      if (!row.id && !row.changeType) Object.assign(row, { price: 0, factMoney: 0 })
    },
    handBack: (material) => ({ ...nameAssistUnit(material), bomDTO: { id: line.bomDTO?.id } }),
  })

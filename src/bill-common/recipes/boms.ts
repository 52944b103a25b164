import type { J4Line } from '@/core/pure/j4Lines'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import type { Named } from '../family'
import type { GoodsClass } from '../goods-picker/useClassedList'
import { findEntries } from '../findEntries'
import { typeAssistAmount } from '../j4/figures/assistAmount'
import type { CellDefinition } from '../line-list/cell'
import { searchLines } from '../line-list/linePopups'
import type { LineSearchOptions } from '../line-list/search'
import { giveKeys, type BillLine, type House, type LineGoods, type LineUnit } from '../lines'
import { chooseOne } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'
import { pickTicked } from '../ticked-picker/pickTicked'
import { recordOf } from '../ticked-picker/ticks'

// Recipes (BOMs) of finished products: the server adds their materials to the bill as lines.

interface Product extends LineGoods {
  hasAssistUnit?: boolean
  assistUnit?: string
}

/** A recipe as the server lists it, with the amounts that the user has typed. It is sent back in this form. */
export interface ChosenBom {
  id: string
  name: string
  goods: Product
  unit: LineUnit
  bomId: string
  bomName: string
  bomAmount: number
  assistUnitAmount?: number | null
  assistUnit?: string
}

type ListedBom = Pick<ChosenBom, 'id' | 'name' | 'goods' | 'unit'>

/** A row of the picker, with the product in the form of goods. */
type BomRow = ListedBom &
  J4Line &
  BillLine & { goodsDTO: Product; bomDTO: Named; bomAmount?: number | string; checked?: boolean }

export interface BomPicker {
  /** The bill's organisation. */
  shopId?: string
  /** Address of the recipes for the bill's family. */
  url: string
  /** Further fields of the search request. */
  fields?: object
  emptyAmount?: string
  /** Has the server make lines of the recipes before the page closes. When it fails, they are still picked. */
  take(boms: ChosenBom[]): Promise<unknown>
}

const { changeAssistAmount, checkAddAssistAmount, setDataAssist } = $qyJ4Calculation
const AMOUNT = 'bomAmount'

/** Lets the user pick recipes, with an amount for each. */
export async function pickBoms({ shopId, url, fields, emptyAmount, take }: BomPicker): Promise<void> {
  const find = (m: string, data: object, loading?: boolean) =>
    $qyHttp
      .requestPost<{ productBom?: ListedBom[] }>({
        url,
        loading,
        reads: true,
        query: { m },
        data: { shopId, ...data },
      })
      .then(({ productBom = [] }) => productBom)

  function toRow(bom: ListedBom): BomRow {
    const { id, name, goods, unit } = bom
    const row: BomRow = { ...bom, uuid: '', goodsDTO: goods, unitDTO: unit, bomDTO: { id, name } }
    setDataAssist(row)
    return row
  }

  await pickTicked<BomRow>({
    title: '选择成品BOM',
    amount: AMOUNT,
    emptyAmount,
    keepsEmptied: true,
    keyOf: ({ id }) => id,
    findClasses: () => findEntries<GoodsClass>('goodsTypes', userUrl('/goodTypes', shopId)),
    findRows: ({ classId, keyword, start, size, loading }) =>
      find(
        'getProductBomList',
        { paged: true, start, size, searchText: keyword, goodsTypeId: classId || null, ...fields },
        loading,
      ).then((boms) => boms.map(toRow)),
    changeAmount: (row) => changeAssistAmount(row, AMOUNT, 'amount'),
    changeAssist: (row) => typeAssistAmount(row, AMOUNT),
    leave: (row, toSearch) => toSearch || checkAddAssistAmount(row, AMOUNT),
    take: (rows) => take(rows.map(chosenBom)),
    async changeBom(row) {
      const boms = await whileOnTop(find('getProductBom', { goodsId: row.goods.id }))
      const { id, name, unit } = await chooseOne(boms, row.id)
      Object.assign(row, { id, name, unit, unitDTO: unit, bomDTO: { id, name } })
    },
  })
}

function chosenBom(row: BomRow): ChosenBom {
  const bom = recordOf(row)
  return {
    ...bom,
    bomId: bom.id,
    bomName: bom.name,
    bomAmount: readNumber(bom.bomAmount),
    assistUnitAmount: bom.assistUnitAmount === null ? null : readNumber(bom.assistUnitAmount),
    assistUnit: bom.goods.assistUnit,
  }
}

/** A recipe that the bill contains. It is sent back unchanged. */
export interface HeldBom {
  id?: string
  goods?: Product | null
  bomName?: string
  bomAmount?: number
  unit?: LineUnit | null
  assistUnitAmount?: number | null
  house?: House | null
  changeType?: BillLine['changeType']
}

type BomLine = HeldBom & BillLine

/** Gives recipes the form of lines, for popups that show lines. */
export const bomLines = (boms: readonly HeldBom[]): BomLine[] =>
  giveKeys(boms.map((bom) => ({ ...bom, uuid: '', goodsDTO: bom.goods, unitDTO: bom.unit })))

export const bomCell: CellDefinition<BomLine> = {
  rows: [
    { label: '', text: ({ bomName }) => bomName },
    { label: '', text: ({ bomAmount, unit }) => `${bomAmount ?? ''} ${unit?.name ?? ''}` },
    {
      label: '',
      text: ({ assistUnitAmount, goods }) => `${assistUnitAmount} ${goods?.assistUnit ?? ''}`,
      shown: ({ assistUnitAmount, goods }) =>
        Boolean(store.systemParams.sysOpenAssistUnitAmount && goods?.hasAssistUnit) &&
        Number(assistUnitAmount ?? -1) >= 0,
    },
  ],
}

/** Shows the recipes that a bill contains. */
export async function viewHeldBoms(
  boms: readonly HeldBom[] = [],
  options: Partial<LineSearchOptions<BomLine>> = {},
): Promise<void> {
  if (!boms.length) refuse('没有已导入的BOM数据！')
  await searchLines(bomLines(boms), { title: '已导入BOM', cell: bomCell, disabled: true, ...options })
}

import { callApi } from '@/server'
import type { ContentDefinition } from '../BillContent.vue'
import { refuseWhileOpen, runSteps, type Refusal } from '../actions'
import type { PickerDefinition } from '../goods-picker/usePicker'
import type { CellDefinition } from '../line-list/cell'
import { fillHouse } from '../line-list/fillHouse'
import { chooseUnit, searchLines, type HouseEditorOptions } from '../line-list/linePopups'
import type { LineSearchOptions } from '../line-list/search'
import { joinPicked, type BillLine, type House, type LineUnit } from '../lines'
import type { BillEditor } from '../useBillEditor'
import type { CloudHeader } from './cloudBill'
import type { CloudFamily } from './cloudFamily'
import { findHouses } from './cloudLookups'
import { houseOf, type InBoundLine } from './inBoundLine'

/** The text of the line search, for the cells that it shows. */
export type Searched = Readonly<{ text: string }>

interface InBoundRules<Header extends CloudHeader, Line extends InBoundLine> {
  /** Title of the page on which the user chooses a warehouse to fill. */
  title: string
  /** Returns what the header needs before lines can be added. */
  reasons: (header: Header) => readonly Refusal<Header>[]
  /** `searched` is only given for cells in the line search. */
  cell: (bill: BillEditor<Header, Line>, searched?: Searched) => CellDefinition<Line>
  picker: (header: Header, house: House) => PickerDefinition<Line>
  /** Adds goods that a warehouse already has as further lines. */
  allowsSame?: () => boolean
  /** Warehouses can't be removed together with their lines. */
  keepsHouses?: (header: Header) => boolean
  /** Options that differ in the line search. */
  search?: (header: Header) => Partial<LineSearchOptions<Line>>
}

const houseLabel = '入库仓库：'

/** Adds and searches lines by warehouse, in a centre's bills for goods to come. */
export function inBoundLines<Header extends CloudHeader, Line extends InBoundLine>(
  family: CloudFamily<Header, Line>,
  { title, reasons, cell, picker, allowsSame, keepsHouses, search }: InBoundRules<Header, Line>,
) {
  type Bill = BillEditor<Header, Line>
  const mayDelete = () => family.can('delDetail')

  const checkHeader = (bill: Bill) => runSteps(bill, [refuseWhileOpen(reasons(bill.header))])

  /** The options of the page on which the user chooses a warehouse. */
  const housesOf = (bill: Bill): Omit<HouseEditorOptions<Line>, 'title' | 'addText'> => ({
    houseOf,
    cell: cell(bill),
    canDelete: mayDelete() && !keepsHouses?.(bill.header),
    lookup: { title: '仓库检索', find: findHouses(bill.header.rdcDTO?.id) },
  })

  async function addLines(bill: Bill): Promise<void> {
    await checkHeader(bill)
    await fillHouse(bill, {
      ...housesOf(bill),
      title,
      addText: '添加入库仓库',
      houseLabel,
      picker: (house) => picker(bill.header, house),
      join: allowsSame?.() && joinPicked<Line>,
    })
  }

  async function searchIn(bill: Bill): Promise<void> {
    bill.lines = await searchLines(bill.lines, {
      cell: (search) => cell(bill, search),
      houseOf,
      houseLabel,
      canDelete: mayDelete(),
      disabled: !bill.isEditable('editor'),
      ...search?.(bill.header),
    })
  }

  return {
    checkHeader,
    housesOf,
    addLines,
    search: searchIn,

    /** Returns the part of a screen's content that shows the lines. */
    contentOf: (
      bill: Bill,
      takesLines: () => boolean = bill.isEditable,
    ): Pick<ContentDefinition<Header, Line>, 'cell' | 'houseLabel' | 'icons' | 'canDelete'> => ({
      cell: cell(bill),
      houseLabel,
      icons: () => [
        { icon: 'addGoods', label: '添加品项', shown: takesLines(), tap: () => addLines(bill) },
        { icon: 'search', label: '搜索品项', tap: () => searchIn(bill) },
      ],
      canDelete: mayDelete,
    }),
  }
}

const findUnitsOfCode = ({ goodsDTO }: BillLine) =>
  callApi<{ units?: LineUnit[] }>('common.getItemUnitBarCode', {
    goodsId: goodsDTO?.id ?? '',
    barCode: goodsDTO?.barCode ?? '',
  }).then(({ units }) => units ?? [])

/** Lets the user choose a unit of a line's goods. After a search for their bar code, only its units are offered. */
export function chooseSearchedUnit(line: BillLine, searched?: Searched): Promise<LineUnit> {
  const isCode = Boolean(searched?.text) && searched?.text === line.goodsDTO?.barCode
  return chooseUnit(line, isCode ? findUnitsOfCode : undefined)
}

import { asList, deepCopy } from '@/core/pure/records'
import { readNumber } from '@/core/pure/numbers'
import type { CloudLineCalculator } from '@/core/state/calculation'
import { callApi } from '@/server'
import { $qyToast } from '@/ui/messages'
import type { ContentDefinition } from '../BillContent.vue'
import { refuseWhileOpen, runSteps, type Refusal } from '../actions'
import type { GoodsClass } from '../goods-picker/useClassedList'
import type { PickerDefinition } from '../goods-picker/usePicker'
import type { CellDefinition } from '../line-list/cell'
import { fillHouse } from '../line-list/fillHouse'
import { searchLines, type HouseEditorOptions } from '../line-list/linePopups'
import type { Search } from '../line-list/search'
import { groupLines, joinPicked, liveLines, markEdited, type House } from '../lines'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'
import { askCode } from '../scan/askCode'
import type { BillEditor } from '../useBillEditor'
import type { CloudFamily } from './cloudFamily'
import { isHandMade, type OutBoundHeader } from './outBoundHeader'
import { outBoundLineOf, placesOf, type OutBoundLine, type SoldGoods } from './outBoundLine'
import { chooseScanWay, isOtherBatch, isSameGoods, lineOfScan, takeScanned, twinOf } from './outBoundScan'

interface OutBoundRules<Header extends OutBoundHeader, Line extends OutBoundLine> {
  /** Title of the page on which the user chooses a warehouse to fill. */
  title: string
  /** Returns what the header needs before lines can be added. */
  reasons: (header: Header) => readonly Refusal<Header>[]
  /** The cell of a line in the popups. */
  cell: (bill: BillEditor<Header, Line>) => CellDefinition<Line>
  calculation: CloudLineCalculator
  /** Returns how warehouses are found. `last` is the one that was filled last. */
  houses: (
    header: Header,
    last?: House | null,
  ) => Pick<HouseEditorOptions<Line>, 'addText' | 'lookup' | 'second'>
  /** Keeps the removal of warehouses on that page, even when the user goes back without saving. */
  takesRemovals?: boolean
  findClasses: (receiverId: string) => Promise<GoodsClass[]>
  /** The request's field for the store or customer that gets the goods. */
  receiverField: 'shopId' | 'customerId'
  /** How the line search handles codes. */
  scan: {
    /** Returns "1" to add up amounts, or "2" to replace them. With anything else the user is asked. */
    rule?: () => unknown
    /** After each scan, marks the line, lists only lines of the scanned goods, and waits for the next code. */
    goesOn?: boolean
    place?: (house: House) => string
  }
}

const houseLabel = '出库仓库：'
const noGoods = '当前仓库无此品项!'
const isTwice = '不能重复添加品项！'

/** Adds and searches lines by warehouse, in a centre's bills for goods that leave it. */
export function outBoundLines<Header extends OutBoundHeader, Line extends OutBoundLine>(
  family: CloudFamily<Header, Line> & { houseOf?: (line: Line) => House | null | undefined },
  rules: OutBoundRules<Header, Line>,
) {
  type Bill = BillEditor<Header, Line>
  const { calculation, scan: scanRules } = rules
  const houseOf = (line: Line) => family.houseOf?.(line)
  const mayDelete = () => family.can('delDetail')
  const allowsSame = () => family.can('inputMultipleDetails')
  const linesOf = (lines: readonly Line[], { id }: House) => lines.filter((line) => houseOf(line)?.id === id)
  const toLine = (goods: SoldGoods) => outBoundLineOf(goods) as Line

  /** Returns the fields of the bill that each request for goods needs. */
  function placeIn({ rdcDTO, businessDate }: Header, house: House) {
    const { out, into } = placesOf(house)
    return { rdcId: rdcDTO?.id, outHouseId: out.id, inHouseId: into?.id, workDate: businessDate }
  }

  async function findScanned(header: Header, house: House, barcode: string): Promise<Line> {
    const operation = `${family.operations}.scanCode` as 'salesOutBill4cld.scanCode'
    const place = { billId: header.id ?? '', shopId: header.inShopDTO?.id, ...placeIn(header, house) }
    const find = () => callApi<SoldGoods[]>(operation, { data: { ...place, barcode } })
    const [goods] = asList(await whileOnTop(askCode(find)))
    return goods ? toLine(goods) : refuse(noGoods)
  }

  /** Adds scanned goods to the picked lines. `held`: the lines that the bill has in the warehouse. */
  async function scanInPicker(scanned: Line, picked: Line[], held: readonly Line[]): Promise<Line> {
    const others = held.filter(({ uuid }) => !picked.some((line) => line.uuid === uuid))
    const known = liveLines([...picked, ...others])
    if (!known.some((line) => isSameGoods(line, scanned))) {
      scanned.busUnitOutAmount = 0
      takeScanned(scanned, scanned)
      if (readNumber(scanned.busUnitOutAmount) > 0) void $qyToast.success('扫码添加品项成功！')
      return scanned
    }
    const line = lineOfScan(known, scanned)
    if (!line || isOtherBatch(line, scanned)) refuse(isTwice, 'fail')
    const way = await chooseScanWay(line, scanned)
    let pick = picked.find(({ uuid }) => uuid === line.uuid)
    if (!pick) picked.push((pick = deepCopy(line)))
    takeScanned(pick, scanned, way === 'add')
    markEdited(pick)
    return pick
  }

  function picker({ header, lines }: Bill, house: House): PickerDefinition<Line> {
    const receiverId = header.inShopDTO?.id ?? ''
    const { out, into } = placesOf(house)
    /** The listed units by goods: some goods have a row for each unit. */
    const listed = new Map<string, Set<string>>()
    return {
      amount: 'busUnitOutAmount',
      /** A line whose unit has no row belongs to the first row of its goods. */
      isSame(line, { goodsDTO, unitDTO }) {
        if (line.unitDTO?.id === unitDTO?.id) return true
        const units = [...(listed.get(goodsDTO?.id ?? '') ?? [])]
        return units[0] === unitDTO?.id && !units.some((id) => id === line.unitDTO?.id)
      },
      mayDelete,
      findClasses: () => rules.findClasses(receiverId),
      findRows: ({ classId, keyword, start, size, loading }) =>
        callApi<SoldGoods[]>(
          `${family.operations}.getItemByClass` as 'salesOutBill4cld.getItemByClass',
          receiverId,
          {
            loading,
            data: {
              start,
              size,
              paged: true,
              goodsTypeId: classId || null,
              [rules.receiverField]: receiverId,
              ...placeIn(header, house),
              searchText: keyword,
            },
          },
        ).then((answer) => {
          const goods = asList(answer)
          for (const { goodsId, unitId } of goods) {
            listed.set(goodsId, (listed.get(goodsId) ?? new Set()).add(unitId))
          }
          return goods.map(toLine)
        }),
      changeAmount(row) {
        if (row.assistUnitFlag) row.outAssistAmount = row.busUnitOutAmount
      },
      changeUnit: (row, unit) => calculation.changeUnit(row, unit),
      settle: (row) => calculation.changeAmount(row),
      scan: async (code, picked) =>
        scanInPicker(await findScanned(header, house, code), picked, linesOf(lines, house)),
      handBack: (line) => ({
        ...line,
        outHouseDTO: line.outHouseDTO ?? out,
        ...(into && { shopHouseDTO: line.shopHouseDTO ?? into }),
      }),
    }
  }

  async function addLines(bill: Bill): Promise<void> {
    await runSteps(bill, [refuseWhileOpen(rules.reasons(bill.header))])
    const last = groupLines(liveLines(bill.lines), houseOf).at(-1)?.lines.at(-1)
    await fillHouse(bill, {
      title: rules.title,
      ...rules.houses(bill.header, last?.outHouseDTO),
      houseOf,
      houseLabel,
      cell: rules.cell(bill),
      canDelete: mayDelete(),
      handOn: rules.takesRemovals ? (lines) => (bill.lines = lines) : undefined,
      picker: (house) => picker(bill, house),
      join: allowsSame() && joinPicked<Line>,
    })
  }

  /** Returns the function that puts scanned goods into the lines of a warehouse. */
  const scanFor =
    (header: Header) =>
    async (code: string, { house, lines, showOnly }: Search<Line>): Promise<boolean> => {
      const { goesOn, rule } = scanRules
      const scanned = await findScanned(header, house, code)
      const ofHouse = linesOf(lines, house)
      const line = lineOfScan(ofHouse, scanned)
      if (goesOn) {
        const shown = line ?? liveLines([...ofHouse, ...lines]).find((other) => isSameGoods(other, scanned))
        showOnly(shown)
        if (!shown) void $qyToast.top('无此品项!')
      }
      if (!line) refuse('当前仓库无此品项！', 'fail')

      const way = await chooseScanWay(line, scanned, rule?.())
      const target = way === 'append' ? twinOf(line) : line
      takeScanned(target, scanned, way === 'add')
      calculation.changeAmount(target)
      markEdited(target)
      if (goesOn) Object.assign(target, { scanFlag: 1 })
      if (way !== 'append') return Boolean(goesOn)
      lines.push(target)
      if (goesOn) showOnly(target)
      return false
    }

  async function search(bill: Bill): Promise<void> {
    const { header } = bill
    bill.lines = await searchLines(bill.lines, {
      cell: rules.cell(bill),
      houseOf,
      houseLabel,
      canDelete: mayDelete(),
      disabled: !bill.isEditable('editor'),
      codes: isHandMade(header)
        ? undefined
        : { way: 'single', take: scanFor(header), place: scanRules.place },
    })
  }

  return {
    addLines,

    /** Returns the part of a screen's content that shows the lines. */
    contentOf: (
      bill: Bill,
      takesLines: () => boolean,
    ): Pick<ContentDefinition<Header, Line>, 'houseLabel' | 'icons' | 'canDelete'> => ({
      houseLabel,
      icons: () => [
        {
          icon: 'addGoods',
          label: '添加品项',
          shown: bill.isEditable() && takesLines(),
          tap: () => addLines(bill),
        },
        { icon: 'search', label: '搜索品项', tap: () => search(bill) },
      ],
      canDelete: mayDelete,
    }),
  }
}

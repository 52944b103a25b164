import { assistAmountRow, assistToRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { scaleRows } from '@/bill-common/j4/lines/lineRows'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import { findEntries } from '@/bill-common/findEntries'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import type { LineUnit } from '@/bill-common/lines'
import { show, type Row } from '@/ui/rows/rows'
import { joinCode, readCode, type CodeRules } from '@/bill-common/scan/codes'
import { taxText } from '@/bill-common/taxes'
import { userUrl } from '@/server'
import { $qyToast } from '@/ui/messages'
import { money } from './lineMoney'
import { can, isQuick, type Bill, type Line } from './record'

const missing = '当前仓库无此品项！'

const editorRows: Row<Line>[] = [
  show('非税单价', ({ price }) => price),
  show('税率', ({ tax }) => taxText(tax)),
  show('税额', ({ taxInMoney }) => taxInMoney),
  show('含税单价', ({ taxPrice }) => taxPrice),
  show('含税金额', ({ inMoneyWithTax }) => inMoneyWithTax),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...scaleRows,
]

const isLocked = (line: Line) => isWeighed(line) || !can('editAmount')

const findUnits = (line: Line, { header }: Bill): Promise<LineUnit[]> =>
  findEntries('units', userUrl(`/goods/${line.goodsDTO?.id}/units`), {
    type: 1,
    unitLimit: true,
    shopId: header.shopDTO?.id,
  })

/** The cell of a line, in the bill and in its search. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: { amount: isLocked },
  rows: [
    { label: '非税金额：￥', text: ({ inMoney }) => inMoney },
    {
      ...usualAmount,
      field: 'busUnitInAmount',
      locked: isLocked,
      change: (line) => money.changeAmount(line),
      fixedUnit: () => !can('modifyUnit') || isQuick(bill.header),
      changeUnit: unlessZero('busUnitInAmount', async (line) =>
        money.changeUnit(line, await chooseUnit(line, () => findUnits(line, bill))),
      ),
    },
    assistAmountRow<Line>({ locked: isLocked, change: money.changeAssist }),
  ],
  leave: needAmounts('busUnitInAmount', '数量不能为0!'),
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable() }),
})

/** Scanned goods are added to the line with the same unit and batch. */
const codeRules: CodeRules<Line> = {
  amount: 'busUnitInAmount',
  locks: { amount: isLocked },
  follow: (line) => money.followAmount(line),
}

const readLine = (code: string, { header }: Bill): Promise<Line> =>
  readCode(code, {
    shopId: header.shopDTO?.id,
    query: { billType: 23, houseId: header.inHouseDTO?.id, outHouseId: header.outHouseDTO?.id },
    missing,
  })

/** Picks goods that can move between the two warehouses, by hand or by scanner. */
export function pickMoveLines(bill: Bill): Promise<Line[]> {
  const { shopDTO, inHouseDTO, outHouseDTO } = bill.header

  async function scan(code: string, picked: Line[]): Promise<Line> {
    const scanned = assistToRow(await readLine(code, bill))
    const held = await joinCode(picked, scanned, codeRules)
    if (!held) void $qyToast.success('扫码添加品项成功！')
    return held ?? scanned
  }

  return pickGoods(
    bill.lines,
    j4Picker<Line>({
      amount: 'busUnitInAmount',
      money,
      locks: codeRules.locks,
      assistIsAside: true,
      fixedUnits: !can('modifyUnit'),
      classesOf: inHouseDTO?.id,
      url: userUrl('/insideMoveBillDetails', shopDTO?.id),
      isGet: true,
      m: 'getGoodsForInshop',
      body: {
        inHouseId: inHouseDTO?.id,
        outHouseId: outHouseDTO?.id,
        shopId: shopDTO?.id,
        type: 1,
        unitLimit: true,
      },
      classField: 'goodsSmallTypeId',
      findUnits: (row) => findUnits(row, bill),
      // The server finds prices and money when the bill is stored.
      prepareRow: (row) => ({
        ...row,
        ...{ price: 0, taxPrice: 0 },
        ...{ inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 },
      }),
      scan,
    }),
  )
}

export function searchBill(bill: Bill): Promise<Line[]> {
  const { header, lines } = bill
  const takesCodes = !isQuick(header) && lines.length > 0
  return searchLines(lines, {
    cell: lineCell(bill),
    disabled: isSearchClosed(bill),
    canDelete: true,
    remove: removeEmptied('busUnitInAmount'),
    codes: takesCodes
      ? {
          way: 'series',
          take: async (code, search) =>
            joinCode(search.lines, await readLine(code, bill), { ...codeRules, missing }),
          house: header.inHouseDTO,
          place: ({ name }) => `入库仓库：${name}`,
        }
      : undefined,
  })
}

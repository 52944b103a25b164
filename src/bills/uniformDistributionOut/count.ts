import { countedLine, countIntoBill, type CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { isSearchClosed } from '@/bill-common/line-list/linePopups'
import { countRows } from '@/bill-common/j4/lines/countRows'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { liveLines, type House } from '@/bill-common/lines'
import { lookUp, type Lookup } from '@/ui/popups/lookUp'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { findByBarCode } from '@/bill-common/scan/codes'
import { countGoods } from '@/bill-common/scan/countGoods'
import { callApi } from '@/server'
import { money } from './lineMoney'
import { amount, assistRow, moneyRow } from './lineRules'
import { allows, houseLabel, houseOf, type Bill, type Line } from './record'

const missing = '仓库无此品项!'

const followCount = (line: Line) => money.followAmount(line, 'scanAmount')

/** The cell of a line while goods are counted: the money follows the count. */
const countCell: CellDefinition<Line> = {
  locks: weighedLocks,
  rows: [moneyRow, specRow(), ...countRows(followCount), assistRow],
}

const findHouses =
  (name: 'j4common.getHouseBylist4ShopOrderBill' | 'uniformDistributionOutBill.getTCHouse', shopId: string) =>
  (data: object): Lookup<House>['find'] =>
  (keyword, paging) =>
    callApi<{ shops?: House[] }>(name, shopId, { data: { ...data, ...paging, keyword } }).then(
      ({ shops = [] }) => shops,
    )

/** Lets the user choose a warehouse, if there are several. */
async function chooseHouse(title: string, find: Lookup<House>['find']): Promise<House> {
  const [house, another] = await whileOnTop(find(null, { start: 0, size: 2 }))
  if (!house) refuse(missing)
  return another ? lookUp({ title, find }) : house
}

/** Makes a line of scanned goods that are new to the bill. They come from the warehouse of the bill's first line. */
async function addCounted({ header }: Bill, scanned: Line, lines: readonly Line[]): Promise<Line> {
  if (!allows(header, 'lines')) refuse('当前无此品项!')
  const { rdcDTO, inShopDTO, businessDate } = header
  const [rdcId = '', shopId = ''] = [rdcDTO?.id, inShopDTO?.id]
  const goodsId = scanned.goodsDTO?.id
  const [first] = liveLines(lines)

  const out =
    first?.outHouseDTO ??
    (await chooseHouse(
      '请选择发货仓库',
      findHouses('j4common.getHouseBylist4ShopOrderBill', rdcId)({ goodsId }),
    ))
  const offer = { goodsId, start: 0, size: 1, paged: true, shopId, rdcId, outHouseId: out.id }
  const offered = await callApi<{ billAndDetails?: Line[] }>(
    'uniformDistributionOutBill.getGoodsList',
    shopId,
    { data: { ...offer, workDate: businessDate } },
  ).then(({ billAndDetails = [] }) => billAndDetails)
  if (!offered.length) refuse(missing)
  const into = await chooseHouse(
    '请选择收货仓库',
    findHouses('uniformDistributionOutBill.getTCHouse', shopId)({ goodsId, m: 'list4DistributionOutBillTC' }),
  )

  const { id, name, code } = out as House & { code?: string }
  const line = {
    ...countedLine(scanned, out),
    outHouseDTO: { id, name, code },
    shopHouseDTO: into,
    outOrderAmount: 0,
  }
  followCount(line)
  return line
}

/** Lets the user count goods with the handheld's scanner, and stores the counts. */
export const countLines = (bill: Bill, steps: CountSteps<Bill>): Promise<void> =>
  countIntoBill(bill, steps, () =>
    countGoods(bill.lines, {
      amount,
      houseOf,
      houseLabel,
      cell: countCell,
      disabled: isSearchClosed(bill),
      find: findByBarCode<Line>,
      add: (scanned, _house, lines) => addCounted(bill, scanned, lines),
      follow: followCount,
      setAmount: money.setAmount,
      tapGivesUp: true,
    }),
  )

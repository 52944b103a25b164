import { countedLine, countIntoBill, type CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { isSearchClosed } from '@/bill-common/line-list/linePopups'
import { countRows } from '@/bill-common/j4/lines/countRows'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { refuseZero, specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { refuse } from '@/bill-common/refuse'
import { findByBarCode } from '@/bill-common/scan/codes'
import { countGoods } from '@/bill-common/scan/countGoods'
import { callApi } from '@/server'
import { fineMoney, money } from './lineMoney'
import { amount, assistRow, moneyRow } from './lineRules'
import { takesCounted, type Bill, type Header, type Line } from './record'

const followCount = (line: Line) => fineMoney.followAmount(line, 'scanAmount')

/** The cell of a line while goods are counted: the money follows the count. */
const countCell: CellDefinition<Line> = {
  locks: weighedLocks,
  rows: [moneyRow, specRow(), ...countRows(followCount), assistRow],
  leave: (line) => refuseZero(line, 'scanAmount', '数量不能为0!'),
}

/** Makes a line of scanned goods that are new to the bill. The scan that adds them doesn't count yet. */
async function addCounted(header: Header, scanned: Line): Promise<Line> {
  if (!takesCounted(header)) refuse('当前无此品项!')
  const { shopDTO, customerDTO, houseDTO = {}, businessDate: workDate } = header
  const [shopId = '', customerId = ''] = [shopDTO?.id, customerDTO?.id]
  const wanted = { goodsId: scanned.goodsDTO?.id, keyword: null, searchText: '' }
  const offered = await callApi<{ billAndDetails?: Line[] }>(
    'salesOut.getGoodsList',
    {
      shopId,
      customerId,
    },
    { data: { ...wanted, start: 0, size: 1, paged: true, shopId, houseId: houseDTO.id, workDate } },
  ).then(({ billAndDetails = [] }) => billAndDetails)
  if (!offered.length) refuse('仓库无此品项!')

  const line = {
    ...countedLine(scanned, houseDTO),
    houseDTO,
    scanAmount: undefined,
    freightMoney: 0,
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
      houseOf: () => bill.header.houseDTO,
      cell: countCell,
      disabled: isSearchClosed(bill),
      find: findByBarCode<Line>,
      add: (scanned) => addCounted(bill.header, scanned),
      follow: followCount,
      setAmount: money.setAmount,
      tapGivesUp: true,
    }),
  )

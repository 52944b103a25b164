import { $qySysAuth } from '@/core/state/auth'
import type { House } from '@/bill-common/lines'
import { isSearchClosed } from '@/bill-common/line-list/linePopups'
import { lookUp, type Lookup } from '@/ui/popups/lookUp'
import { findByBarCode } from '@/bill-common/scan/codes'
import { countGoods } from '@/bill-common/scan/countGoods'
import { refuse } from '@/bill-common/refuse'
import { callApi } from '@/server'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { lineCell } from './lineCell'
import { money } from './lineMoney'
import { newLine } from './newLine'
import { houseOf, type Bill, type Line } from './record'

/** Recalculates money and second amount from the count while goods are scanned. */
function followCount(line: Line): void {
  money.followAmount(line, 'scanAmount')
  $qyJ4Calculation.changeAssistAmount(line, 'scanAmount', 'amount')
}

/** Returns the warehouse that stocks the goods. If there are several, the user chooses. */
async function chooseHouse({ goodsDTO }: Line, shopId = ''): Promise<House> {
  const find: Lookup<House>['find'] = (keyword, paging) =>
    callApi<{ shops?: House[] }>('j4common.getGoodsAmountHouses', shopId, {
      data: { goodsId: goodsDTO?.id, shopId, keyword, ...paging },
    }).then(({ shops }) => shops ?? [])

  const [house, another] = await find(null, { start: 0, size: 2 })
  if (another) return lookUp({ title: '请选择仓库', find })
  return house ?? refuse('仓库无此品项!')
}

/** Receives goods with the handheld's scanner, one by one. */
export function scanByInfrared(bill: Bill): Promise<Line[]> {
  const { fatherId, shopDTO } = bill.header
  const isLocked = isSearchClosed(bill)

  return countGoods(bill.lines, {
    amount: 'busUnitInAmount',
    houseOf,
    cell: lineCell(bill, { scans: true, isReadOnly: () => isLocked }),
    disabled: isLocked,
    find: findByBarCode<Line>,
    follow: followCount,
    setAmount: money.setAmount,
    async add(scanned) {
      if (fatherId && !$qySysAuth('shopStockInBill.SysEnableAutoShopInAddDetail')) {
        refuse('自动生成的采购入库单无法新增!')
      }
      const line = newLine(scanned, await chooseHouse(scanned, shopDTO?.id))
      Object.assign(line, { scanAmount: 1, giftFlag: false, outOrderAmount: 0 })
      line.goodsDTO = { ...line.goodsDTO, imageUrls: [] }
      followCount(line)
      return line
    },
  })
}

import { readNumber } from '@/core/pure/numbers'
import { asList } from '@/core/pure/records'
import { store } from '@/core/state/store'
import type { DeliveredGoods } from '@/bill-common/cloud/inBoundLine'
import type { Search } from '@/bill-common/line-list/search'
import { isLive, liveLines } from '@/bill-common/lines'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { askCode } from '@/bill-common/scan/askCode'
import { addsUp } from '@/bill-common/scan/codes'
import { callApi } from '@/server'
import { $qyToast } from '@/ui/messages'
import type { Header, Line } from './family'
import { calculation } from './lineRules'

export interface ArrivedGoods extends Pick<DeliveredGoods, 'goodsId' | 'unitId'> {
  /** The amount to receive. */
  adviseAmount?: number
  batchCode?: string
}

/** Returns the line to receive goods in: of the same batch, or else the first. Deleted lines are the last choice. */
export function lineFor(
  { goodsId, unitId, batchCode }: ArrivedGoods,
  ofHouse: readonly Line[],
): Line | undefined {
  const same = ofHouse.filter(({ goodsDTO, unitDTO }) => goodsDTO?.id === goodsId && unitDTO?.id === unitId)
  const live = liveLines(same)
  return live.find((line) => (line.batchCode ?? '') === (batchCode ?? '')) ?? live[0] ?? same[0]
}

/** Updates a line from a scan. If the server sends no amount, the line keeps its own. */
export function receive(line: Line, { adviseAmount, batchCode }: ArrivedGoods, adds: boolean): void {
  const held = adds && isLive(line) ? readNumber(line.busUnitInAmount) : 0
  Object.assign(line, { batchCode, scanFlag: 1, changeType: line.id ? 'edit' : 'add' })
  if (adviseAmount != null) {
    const amount = Math.min(round(readNumber(adviseAmount) + held), store.maxAmount)
    line.busUnitInAmount = amount
    if (line.assistUnitFlag) line.inAssistAmount = amount
  }
  calculation.changeAmount(line)
}

/** Handles a code from the handheld's scanner for the lines of a warehouse. Never adds a line. */
export const scanFor =
  (header: Header) =>
  async (barcode: string, { house, lines, showOnly }: Search<Line>): Promise<boolean> => {
    const data = {
      billId: header.id ?? '',
      supplierId: header.supplierDTO?.id,
      rdcId: header.rdcDTO?.id,
      inHouseId: house.id,
      workDate: header.businessDate,
      barcode,
    }
    const [goods] = asList(
      await whileOnTop(askCode(() => callApi<ArrivedGoods[]>('stockInBill4cld.scanCode', { data }))),
    )
    if (!goods) refuse('当前仓库无此品项!')

    const shown = liveLines(lines).find(({ goodsDTO }) => goodsDTO?.id === goods.goodsId)
    showOnly(shown)
    if (!shown) void $qyToast.top('无此品项!')

    const line = lineFor(
      goods,
      lines.filter(({ inHouseDTO }) => inHouseDTO?.id === house.id),
    )
    if (!line) refuse('当前仓库无此品项！', 'fail')
    receive(line, goods, await addsUp(store.systemParamsCld.stockIn_scanItemAddMethod))
    return true
  }

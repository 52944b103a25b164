import { readNumber } from '@/core/pure/numbers'
import { deepCopy, takeContent } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { callApi, $qyHttp, shopUrl, userUrl } from '@/server'
import { $qyToast, Stopped, showConfirm } from '@/ui/messages'
import { newHeader } from '../j4/newHeader'
import { refuseLockedAmount, type LineLocks } from '../line-list/lineLocks'
import { liveLines, markEdited, type BillLine } from '../lines'
import { makeOnce } from '../makeOnce'
import { chooseOne } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'
import { round } from '../round'
import { askCode } from './askCode'

// Codes that the on-premises server resolves: each stands for a line with its amount.

const LONGEST_BAR_CODE = 24

/** Longer codes are QR codes. */
export const isQrCode = (code: string): boolean => code.length > LONGEST_BAR_CODE

interface PlainLookup {
  /** The organisation whose goods are scanned. */
  shopId?: string
  query: { houseId?: string; supplierId?: string; billType?: number; billId?: string }
  /** The message for a code without a line, in place of "当前仓库无此品项!". */
  missing?: string
}

export interface CodeLookup extends PlainLookup {
  /** The bill's type, warehouses and customer, by which the server finds the line. */
  query: { billType: number; houseId?: string; outHouseId?: string; customerId?: string }
  /** The organisation that reports scanned goods as lost, if it is another one. */
  lossShopId?: string
}

/** Finds the goods of a bar code, in the unit that the code stands for. */
export const findByBarCode = <Line extends object>(code: string): Promise<Line | undefined> =>
  askCode(() => callApi<{ billAndDetails?: Line[] }>('j4common.getGoodsByBarCode4Modify', code)).then(
    // An empty record means that there are no such goods.
    ({ billAndDetails: [line] = [] }) => (line && Object.keys(line).length ? line : undefined),
  )

interface CodeAnswer<Line> {
  errorCode?: string
  message?: string
  storeBillDetailDTO?: Line | null
}

/** Makes a loss report of the line for a code, and audits it at once. */
async function reportLoss(code: string, line: unknown, shopId?: string): Promise<void> {
  const report = {
    ...newHeader(),
    businessTypeDTO: {},
    shopDTO: { id: shopId },
    details: [],
    autoType: 1,
    reckonBreak: '0',
    detailAdd: [line],
    accountDTO: { id: store.loginer.loginerId },
  }
  await makeOnce(`loss/${code}`, report, {
    send: (data) =>
      $qyHttp.requestPost({ url: shopUrl('/breakBills'), query: { m: 'addAndCheckBill' }, data }),
  })
  void $qyToast.success('报损成功！')
}

/** Asks the server about a code. Its answer may lead to questions, so it is dropped on a page that was left. */
const ask = <Line>(qrCodeContent: string, { shopId, query }: PlainLookup, more?: { nextFlag: boolean }) =>
  whileOnTop(
    askCode(() =>
      $qyHttp.requestPost<CodeAnswer<Line>>({
        url: userUrl('/getscancodedata', shopId),
        query: { qrCodeContent, ...query, ...more },
        reads: true,
      }),
    ),
  )

/** Returns the line of an answer, or refuses the code. An empty record is no line. */
const lineOf = <Line extends BillLine>(
  { storeBillDetailDTO: line }: CodeAnswer<Line>,
  { missing = '当前仓库无此品项!' }: PlainLookup,
): Line => (line?.goodsDTO ? line : refuse(missing))

/** Returns the line for a code, where the server asks no questions. */
export const readPlainCode = async <Line extends BillLine>(
  code: string,
  lookup: PlainLookup,
): Promise<Line> => lineOf(await ask<Line>(code, lookup), lookup)

/**
 * Returns the line for a code. The server may have a question for the user first. If he agrees, "100" reports the
 * goods as lost, which ends without a line, and "101" sends the request again, which then returns the line.
 */
export async function readCode<Line extends BillLine>(code: string, lookup: CodeLookup): Promise<Line> {
  const answer = await ask<Line>(code, lookup, { nextFlag: false })
  const { errorCode, message = '' } = answer
  if (errorCode === '100' || errorCode === '101') await showConfirm({ message })
  if (errorCode === '100') {
    await reportLoss(code, lineOf(answer, lookup), lookup.lossShopId ?? lookup.shopId)
    throw new Stopped()
  }
  return lineOf(errorCode === '101' ? await ask<Line>(code, lookup, { nextFlag: true }) : answer, lookup)
}

const ways = [
  { id: '1', name: '累加数量' },
  { id: '2', name: '覆盖数量' },
]

/** Whether a scanned amount is added to the line's amount, or replaces it. The user chooses, unless `rule` does. */
export async function addsUp(rule?: unknown): Promise<boolean> {
  const way = ways.find(({ id }) => id === String(rule)) ?? (await chooseOne(ways))
  return way.id === '1'
}

export interface ScannedLine extends BillLine {
  batchCode?: string | null
}

export interface CodeRules<Line extends ScannedLine> {
  /** Apply to the line that takes the goods. */
  locks?: LineLocks<Line>
  /** The field of the line's amount. */
  amount: keyof Line & string
  /** The field for the amount of a scanned line, if it is another one. */
  scannedAmount?: keyof Line & string
  /** The message that refuses goods without a line. Without it, such goods are new. */
  missing?: string
  /** Lines with an empty text as batch code accept any batch. */
  anyBatchIfEmpty?: boolean
  /**
   * Updates other figures, such as moneys, after the line has got its new amount. If it fails, the line gets its old
   * content back. It doesn't run for new goods.
   */
  follow?(line: Line, scanned: Line): unknown
}

/** Returns the line that takes scanned goods; undefined for new ones. Refuses another unit or batch. */
export function lineForCode<Line extends ScannedLine>(
  lines: readonly Line[],
  scanned: Line,
  { missing, anyBatchIfEmpty }: Pick<CodeRules<Line>, 'missing' | 'anyBatchIfEmpty'>,
): Line | undefined {
  const ofGoods = liveLines(lines).filter(({ goodsDTO }) => goodsDTO?.id === scanned.goodsDTO?.id)
  if (!ofGoods.length) return missing ? refuse(missing, 'fail') : undefined

  const ofUnit = ofGoods.filter(({ unitDTO }) => unitDTO?.id === scanned.unitDTO?.id)
  const hasNoBatch = ({ batchCode }: Line) => batchCode == null || (anyBatchIfEmpty && batchCode === '')
  const line = ofUnit.find(({ batchCode }) => batchCode === scanned.batchCode) ?? ofUnit.find(hasNoBatch)
  return line ?? refuse('不能重复添加品项！', 'fail')
}

/** Adds scanned goods to the line that has them, and returns that line. New goods give undefined. */
export async function joinCode<Line extends ScannedLine>(
  lines: readonly Line[],
  scanned: Line,
  rules: CodeRules<Line>,
): Promise<Line | undefined> {
  const { amount, scannedAmount = amount, locks, follow } = rules
  const line = lineForCode(lines, scanned, rules)
  if (!line) return undefined
  refuseLockedAmount(locks, line)
  const held = (await addsUp()) ? readNumber(line[amount]) : 0
  const sum = Math.min(round(readNumber(scanned[scannedAmount]) + held), store.maxAmount)
  const before = deepCopy(line)
  Object.assign(line, { [amount]: sum, batchCode: scanned.batchCode })
  markEdited(line)
  try {
    await follow?.(line, scanned)
  } catch (refusal) {
    takeContent(line, before)
    throw refusal
  }
  return line
}

import { readNumber } from '@/core/pure/numbers'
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

/** A longer code is the content of a QR code. */
export const isQrCode = (code: string): boolean => code.length > LONGEST_BAR_CODE

interface PlainLookup {
  /** The organisation whose goods are scanned. */
  shopId?: string
  query: { houseId?: string; supplierId?: string; billType?: number; billId?: string }
  /** Said of a code without a line, where it isn't "当前仓库无此品项!". */
  missing?: string
}

export interface CodeLookup extends PlainLookup {
  /** What the server has to know of the bill: its type, the warehouses, the customer. */
  query: { billType: number; houseId?: string; outHouseId?: string; customerId?: string }
  /** The organisation that reports scanned goods as lost, where it is another one. */
  lossShopId?: string
}

/** The goods of a bar code, in the unit that it stands for. */
export const findByBarCode = <Line extends object>(code: string): Promise<Line | undefined> =>
  askCode(() => callApi<{ billAndDetails?: Line[] }>('j4common.getGoodsByBarCode4Modify', code)).then(
    // Also an empty record is none.
    ({ billAndDetails: [line] = [] }) => (line && Object.keys(line).length ? line : undefined),
  )

interface CodeAnswer<Line> {
  errorCode?: string
  message?: string
  storeBillDetailDTO?: Line | null
}

/** Makes a loss report of what a code stands for, audited at once. */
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

/** What the code stands for may lead to questions, which are none for a user who has left the page meanwhile. */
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

/** Also an empty record is no line. */
const lineOf = <Line extends BillLine>(
  { storeBillDetailDTO: line }: CodeAnswer<Line>,
  { missing = '当前仓库无此品项!' }: PlainLookup,
): Line => (line?.goodsDTO ? line : refuse(missing))

/** The line that a code stands for, where the server asks nothing about it. */
export const readPlainCode = async <Line extends BillLine>(
  code: string,
  lookup: PlainLookup,
): Promise<Line> => lineOf(await ask<Line>(code, lookup), lookup)

/**
 * The line that a code stands for. The server may ask the user first: under "100" the goods are reported
 * as lost, and no line comes of the code; under "101" it is asked once more, and then says the line.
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

/** Whether a scanned amount adds to the one that a line has, or replaces it. A `rule` may say so for the user. */
export async function addsUp(rule?: unknown): Promise<boolean> {
  const way = ways.find(({ id }) => id === String(rule)) ?? (await chooseOne(ways))
  return way.id === '1'
}

export interface ScannedLine extends BillLine {
  batchCode?: string | null
}

export interface CodeRules<Line extends ScannedLine> {
  /** Hold for the line that would take the goods in. */
  locks?: LineLocks<Line>
  /** The field of the line's amount. */
  amount: keyof Line & string
  /** The field in which a scanned line brings its amount, where it is another one. */
  scannedAmount?: keyof Line & string
  /** Refuses goods that no line holds; otherwise they are new. */
  missing?: string
  /** A line whose batch code is an empty text takes any batch. */
  anyBatchIfEmpty?: boolean
  /** Moneys and the like, when the line has its new amount. */
  follow?(line: Line, scanned: Line): unknown
}

/** Finds the line that takes scanned goods in: none for new ones. Another unit or batch is refused. */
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

/** Puts scanned goods into the line that holds them, and gives that line; none for new goods. */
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
  Object.assign(line, { [amount]: sum, batchCode: scanned.batchCode })
  markEdited(line)
  await follow?.(line, scanned)
  return line
}

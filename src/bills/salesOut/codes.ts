import { pickScanned, type PickRules } from '@/bill-common/j4/lines/pickScanned'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import type { Search } from '@/bill-common/line-list/search'
import { refuse } from '@/bill-common/refuse'
import { askCode } from '@/bill-common/scan/askCode'
import { scanBarCodes } from '@/bill-common/scan/barCodes'
import { isQrCode, joinCode, readCode } from '@/bill-common/scan/codes'
import { money } from './lineMoney'
import { amount } from './lineRules'
import type { Bill, Header, Line } from './record'

// A bar code finds goods in the picker, and sets their amount in the line search. A QR code stands for a delivery:
// its amount is added to the line of the same batch, or replaces the amount there.

const readQrCode = ({ shopDTO, houseDTO, customerDTO }: Header, code: string) =>
  readCode<Line>(code, {
    shopId: shopDTO?.id,
    query: { billType: 56, houseId: houseDTO?.id, customerId: customerDTO?.id },
  })

const rules: PickRules<Line> = {
  amount,
  locks: weighedLocks,
  anyBatchIfEmpty: true,
  follow: (line) => money.changeAmount(line),
}

interface PickedCode {
  header: Header
  /** Finds the goods of a bar code among those offered in a class. */
  find(code: string, classId: string | number): Promise<Line | undefined>
}

/** Handles codes in the goods picker. A QR code picks its goods; a bar code only shows them. */
export const scanIntoPicker =
  ({ header, find }: PickedCode) =>
  async (code: string, picked: Line[], classId: string | number): Promise<Line> => {
    if (isQrCode(code)) {
      const scanned = await readQrCode(header, code)
      return pickScanned(picked, { ...scanned, costPrice: 0 }, rules)
    }
    const offered = (await askCode(() => find(code, classId))) ?? refuse('当前仓库无此品项!')
    return { ...offered, [amount]: undefined }
  }

/** Handles codes in the line search, which never adds goods. */
export const scanIntoSearch =
  ({ header }: Bill) =>
  async (code: string, place: Search<Line>): Promise<void> => {
    if (isQrCode(code)) {
      const scanned = await readQrCode(header, code)
      await joinCode(place.lines, scanned, { ...rules, missing: '当前仓库无此品项！' })
    } else {
      const houseOf = () => header.houseDTO
      await scanBarCodes<Line>({ houseOf, locks: weighedLocks, setAmount: money.setAmount })(code, place)
    }
  }

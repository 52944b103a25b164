import { dropNoise, readNumber } from '@/core/pure/numbers'
import { orderFilterEndDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { refuseLackingAssist } from '@/bill-common/j4/assistAmount'
import { ownShop } from '@/bill-common/j4/newHeader'
import { WrongAmount } from '@/bill-common/line-list/cell'
import { giveKeys, sentLines, usualKey, type BillLine, type House } from '@/bill-common/lines'
import { makeOnce } from '@/bill-common/makeOnce'
import { round } from '@/bill-common/round'
import { $qyHttp, shopUrl } from '@/server'
import { $qyNotify } from '@/ui/messages'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { uniformDistributionRtnBill } from './family'

// Goods of all receipts go back at once, by what is left of their batches. The server makes the returns, and
// audits them.

/** What an organisation still has of the goods that a centre has shipped. */
export interface BatchLine extends BillLine {
  checked?: boolean
  inHouseDTO?: House | null
  batchStock?: number
  busUnitOutAmount?: number | string
  /** The same in the main unit; `busUnitRatio` leads there. */
  batchMainAmount?: number
  busUnitRatio?: number
  price?: number
  taxPrice?: number
  /** Rates are fractions. */
  taxes?: number
  noTaxOutMoney?: number
  outMoneyWithTax?: number
  taxOutMoney?: number
  costPrice?: number
  costTaxes?: number
  centerCostMoney?: number
  centerCostMoneyWithTax?: number
  centerCostTaxMoney?: number
  assistUnit?: string
  assistUnitAmount?: number | string
}

/** Whose goods are looked for, and when they were received. */
export interface BatchFilter {
  shop: Named
  house: Named
  centre: Named
  begin: string
  end: string
  keyword: string
}

export const newFilter = (): BatchFilter => ({
  shop: ownShop(['0']),
  house: {},
  centre: {},
  begin: orderFilterStartDate(),
  end: orderFilterEndDate(),
  keyword: '',
})

/** All of a batch goes back, until the user says less. Its moneys are exact until then. */
export function prepareLine(line: BatchLine): void {
  const amount = round(line.batchStock)
  const net = dropNoise(amount * readNumber(line.price))
  const gross = dropNoise(net * (1 + readNumber(line.taxes)))
  Object.assign(line, {
    ...{ batchStock: amount, busUnitOutAmount: amount },
    ...{ noTaxOutMoney: net, outMoneyWithTax: gross, taxOutMoney: dropNoise(gross - net) },
  })
}

/** Main amount, moneys and costs follow the amount. */
function followAmount(line: BatchLine): void {
  const amount = readNumber(line.busUnitOutAmount)
  const times = (factor: unknown) => round(readNumber(factor) * amount)
  const [net, gross, cost] = [times(line.price), times(line.taxPrice), times(line.costPrice)]
  const grossCost = round(cost * (1 + readNumber(line.costTaxes)))
  Object.assign(line, {
    batchMainAmount: times(line.busUnitRatio),
    ...{ noTaxOutMoney: net, outMoneyWithTax: gross, taxOutMoney: round(gross - net) },
    ...{
      centerCostMoney: cost,
      centerCostMoneyWithTax: grossCost,
      centerCostTaxMoney: round(grossCost - cost),
    },
  })
}

export function changeAmount(line: BatchLine): void {
  followAmount(line)
  $qyJ4Calculation.changeAssistAmount(line, 'busUnitOutAmount', 'amount')
}

export function changeAssist(line: BatchLine): void {
  $qyJ4Calculation.changeAssistAmount(line, 'busUnitOutAmount', 'assistAmount')
  followAmount(line)
}

function refuseAmount({ busUnitOutAmount, batchStock }: BatchLine): void {
  const amount = readNumber(busUnitOutAmount)
  if (amount > 0 && amount <= readNumber(batchStock)) return
  void $qyNotify.fail(amount === 0 ? '数量不能为0!' : '*退货数量应小于等于批次库存数量！')
  throw new WrongAmount('busUnitOutAmount')
}

/** Holds the focus until both amounts of a line are right. The one that was left is looked at first. */
export async function checkAmounts(line: BatchLine, field: string): Promise<void> {
  if (field === 'assistUnitAmount') await refuseLackingAssist(line)
  refuseAmount(line)
  await refuseLackingAssist(line)
}

export const findBatches = ({
  shop,
  house,
  centre,
  begin,
  end,
  keyword,
}: BatchFilter): Promise<BatchLine[]> =>
  $qyHttp
    .requestPost<{ billBatchImport?: BatchLine[] }>({
      url: shopUrl(`/distributioninbills/users/${store.loginer.loginerId}`),
      query: { m: 'getCombinedBatchImportList' },
      data: {
        ...{ shopId: shop.id, houseId: house.id ?? '', rdcId: centre.id, keyword },
        ...{ businessDateStart: begin, businessDateEnd: end, billType: 33, start: 0, size: 0 },
      },
      reads: true,
    })
    .then(({ billBatchImport = [] }) => {
      billBatchImport.forEach(prepareLine)
      return giveKeys(billBatchImport)
    })

/** Whether there is as much to send back of some goods as before. */
export const isSameBatch = (one: BatchLine, other: BatchLine): boolean =>
  isSameGoods(one, other) && one.batchStock === other.batchStock

export const isSameGoods = (one: BatchLine, other: BatchLine): boolean =>
  usualKey(one, one.inHouseDTO) === usualKey(other, other.inHouseDTO) && one.price === other.price

/**
 * Makes and audits the returns, and gives the server's message. A lost answer is no reason to make them twice.
 * `lookAgain` runs right before, and may end it.
 */
export const makeReturns = (
  { shop, centre, begin, end, keyword }: BatchFilter,
  lines: readonly BatchLine[],
  lookAgain: () => Promise<void>,
): Promise<string> =>
  makeOnce(
    'uniformDistributionRtnBill/batchImport',
    {
      ...{ shopId: shop.id, isCheck: 1, rdcId: centre.id },
      ...{ startDate: begin, endDate: end, keyWord: keyword, details: sentLines(lines, 'goodsUUid') },
    },
    {
      async send(batch) {
        await lookAgain()
        return uniformDistributionRtnBill.requests.batch('batchImport', batch)
      },
    },
  ).then(({ message = '' }) => message)

import { dropNoise, readNumber } from '@/core/pure/numbers'
import { orderFilterEndDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { ownShop } from '@/bill-common/j4/newHeader'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import { giveKeys, sentLines, usualKey, type BillLine, type House } from '@/bill-common/lines'
import { makeOnce } from '@/bill-common/makeOnce'
import { round } from '@/bill-common/round'
import { $qyHttp, shopUrl, type RequestFlags } from '@/server'
import { $qyNotify } from '@/ui/messages'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { uniformDistributionRtnBill } from './family'

// Returns goods of many receipts at once, by the remaining stock of their batches. The server also audits the
// returns.

/** The remaining stock of a batch that a centre has shipped. */
export interface BatchLine extends BillLine {
  checked?: boolean
  inHouseDTO?: House | null
  batchStock?: number
  busUnitOutAmount?: number | string
  /** `busUnitOutAmount` in the main unit, converted by `busUnitRatio`. */
  batchMainAmount?: number
  busUnitRatio?: number
  price?: number
  taxPrice?: number
  /** Tax rates are fractions. */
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

/** The organisation whose stock is listed, and the period in which it was received. */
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

/**
 * Presets the whole stock of the batch as the amount to return. The moneys stay unrounded until the user changes it.
 */
function prepareLine(line: BatchLine): void {
  const amount = round(line.batchStock)
  const net = dropNoise(amount * readNumber(line.price))
  const gross = dropNoise(net * (1 + readNumber(line.taxes)))
  Object.assign(line, {
    ...{ batchStock: amount, busUnitOutAmount: amount },
    ...{ noTaxOutMoney: net, outMoneyWithTax: gross, taxOutMoney: dropNoise(gross - net) },
  })
}

/** Recalculates main amount, moneys and costs. */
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

/** Keeps the focus on a line until both of its amounts are right. Checks the amount that the user has left first. */
export async function checkAmounts(line: BatchLine, field: string): Promise<void> {
  if (field === 'assistUnitAmount') await refuseLackingAssist(line)
  refuseAmount(line)
  await refuseLackingAssist(line)
}

export const findBatches = (
  { shop, house, centre, begin, end, keyword }: BatchFilter,
  flags?: RequestFlags,
): Promise<BatchLine[]> =>
  $qyHttp
    .requestPost<{ billBatchImport?: BatchLine[] }>({
      url: shopUrl(`/distributioninbills/users/${store.loginer.loginerId}`),
      query: { m: 'getCombinedBatchImportList' },
      data: {
        ...{ shopId: shop.id, houseId: house.id ?? '', rdcId: centre.id, keyword },
        ...{ businessDateStart: begin, businessDateEnd: end, billType: 33, start: 0, size: 0 },
      },
      reads: true,
      ...flags,
    })
    .then(({ billBatchImport = [] }) => {
      billBatchImport.forEach(prepareLine)
      return giveKeys(billBatchImport)
    })

/** True if the stock to return of the same goods hasn't changed. */
export const isSameBatch = (one: BatchLine, other: BatchLine): boolean =>
  isSameGoods(one, other) && one.batchStock === other.batchStock

export const isSameGoods = (one: BatchLine, other: BatchLine): boolean =>
  usualKey(one, one.inHouseDTO) === usualKey(other, other.inHouseDTO) && one.price === other.price

/**
 * Lets the server create and audit the returns, and resolves with its message. If the response is lost, a retry doesn't
 * create them twice. `lookAgain` runs right before the request, and may end the action.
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
      look: lookAgain,
      send: (batch) => uniformDistributionRtnBill.requests.batch('batchImport', batch),
    },
  ).then(({ message = '' }) => message)

import { receiptMoney } from '@/bill-common/j4/receipt'
import type { DistributionInLine } from './record'

export const money = receiptMoney<DistributionInLine>({
  amounts: ['rawAmount', 'outOrderAmount', 'checkAmount'],
})

import { receiptMoney } from '@/bill-common/j4/receipt'
import type { DistributionLine } from './record'

export const money = receiptMoney<DistributionLine>({
  amounts: ['rawAmount', 'outOrderAmount', 'checkAmount'],
})

import { receiptMoney } from '@/bill-common/j4/receipts/receipt'
import type { Line } from './record'

export const money = receiptMoney<Line>({
  amounts: ['rawAmount', 'outOrderAmount', 'checkAmount'],
})

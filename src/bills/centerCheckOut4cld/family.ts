import { billFamilies } from '@/core/pure/billFamilies'
import { defineDifference } from '@/bill-common/cloud/counts/difference'

/** Shortage found by a stocktake. */
export const centerCheckOut4cld = defineDifference({
  routes: billFamilies.centerCheckOut4cld,
  operations: 'centerCheckOut4cld',
  centre: 'sendOrgan',
  house: 'outStore',
  amount: 'busUnitOutAmount',
  money: 'outMoney',
  assistAmount: 'outAssistAmount',
  amountLabel: '盘亏数量：',
  moneyLabel: '盘亏总价：',
  sum: 'sumOutMoney',
  filter: { centre: 'sendOrganId', house: 'outHouseId' },
})

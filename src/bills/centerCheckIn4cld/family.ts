import { billFamilies } from '@/core/pure/billFamilies'
import { defineDifference } from '@/bill-common/cloud/counts/difference'

/** Surplus found by a stocktake. */
export const centerCheckIn4cld = defineDifference({
  routes: billFamilies.centerCheckIn4cld,
  operations: 'centerCheckIn4cld',
  centre: 'getOrgan',
  house: 'inStore',
  amount: 'busUnitInAmount',
  money: 'inMoney',
  assistAmount: 'inAssistAmount',
  amountLabel: '盘盈数量：',
  moneyLabel: '盘盈总价：',
  sum: 'sumInMoney',
  filter: { centre: 'getOrganId', house: 'inHouseId' },
})

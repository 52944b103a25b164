import type { BillResource } from './bill'
import { equals } from './billFilters'
import type { LineFields } from './pickLines'

// Shared by all kinds of orders to suppliers.

export const ordered: LineFields = {
  amount: 'busUnitAmount',
  net: 'money',
  gross: 'moneyWithTax',
  tax: 'taxMoney',
}

/** Send audited orders to the supplier by EDI, and recall them. */
export const ediStates: Pick<BillResource, 'operations' | 'filters'> = {
  operations: {
    sendBill: {
      from: { billState: 1, ediInteractionFlag: ['0', '4', '9'] },
      set: { ediInteractionFlag: '1' },
      message: '发送成功',
    },
    ediBackBill: {
      from: { billState: 1, ediInteractionFlag: ['1', '2', '3'] },
      set: { ediInteractionFlag: '0' },
      message: '撤回成功',
    },
  },
  filters: { billSendState: equals('ediInteractionFlag') },
}

import { expect, it } from 'vitest'
import { listDefinition as passedList } from '../directOrder/list'
import { listDefinition as directList } from '../directOrderBill/list'
import { listDefinition as orderList } from '../shopOrder/list'

it.each([
  ['store orders', orderList, { progress: null }],
  ['passed-through receipts', passedList, { rtnState: null }],
  // Arrival dates are sent only after the user has chosen some.
  ['direct orders', directList, {}],
])('asks for all %s of the last month at first', (_bills, list, more) => {
  const anyDate = expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/)
  expect(list().unfiltered()).toEqual({ businessDateStart: anyDate, businessDateEnd: anyDate, ...more })
})

import { expect, it, vi } from 'vitest'
import type { BatchAction, BatchList, ListedBill } from '@/bill-common/bill-list/useBillList'
import { Stopped } from '@/ui/messages'
import { listDefinition as passedList } from '../directOrder/list'
import { listDefinition as directList } from '../directOrderBill/list'
import { listDefinition as sortedList } from '../distributionOutBill4cld/list'
import { listDefinition as orderList } from '../shopOrder/list'
import { listDefinition as receiptList } from '../stockInBill/list'

const callApi = vi.hoisted(() => vi.fn(() => Promise.resolve({})))
vi.mock('@/server', async (original) => ({ ...(await original<object>()), callApi }))
vi.mock('@/ui/popups/choices', () => ({ chooseOne: ([first]: unknown[]) => Promise.resolve(first) }))
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))

it.each([
  ['store orders', orderList, { progress: null }],
  ['passed-through receipts', passedList, { rtnState: null }],
  // Arrival dates are sent only after the user has chosen some.
  ['direct orders', directList, {}],
])('asks for all %s of the last month at first', (_bills, list, more) => {
  const anyDate = expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/)
  expect(list().unfiltered()).toEqual({ businessDateStart: anyDate, businessDateEnd: anyDate, ...more })
})

it.each([
  ['批量分拣', sortedList],
  ['批量评价', receiptList()],
])(
  '%s takes no bills that others have changed, or that the last search has not found',
  async (name, { batch }) => {
    const action = (batch as BatchAction<ListedBill>[]).find(({ text }) => text === name)
    const list = { ticked: () => [{ id: '1' }], lookAgain: () => Promise.reject(new Stopped()) }
    await expect(action?.run(list as never as BatchList<ListedBill>)).rejects.toBeInstanceOf(Stopped)
    expect(callApi).not.toHaveBeenCalled()
  },
)

import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import type { BillLine } from '../lines'
import type { AnyBill } from '../useBillEditor'
import { defineCloudFamily } from './cloudFamily'
import { useCloudBill } from './useCloudBill'

vi.mock('vue-router', async (original) => ({
  ...(await original<object>()),
  useRoute: () => ({ query: { orderId: 'b' } }),
  onBeforeRouteLeave: () => {},
  onBeforeRouteUpdate: () => {},
}))
const asked: string[] = []
/** The server answers the requests for rights and parameters when this promise resolves. */
let rights = Promise.resolve()

vi.mock('@/server/http', async (original) => {
  const answer = {
    taxes: [{ tax: 0.005 }, { tax: 0.13 }],
    storeBills: [{ id: 'b', details: [{ tax: 0.5 }] }],
  }
  const request = async (...call: unknown[]) => {
    const address = JSON.stringify(call)
    asked.push(address)
    if (address.includes('/function/')) await rights
    return structuredClone(answer)
  }
  return { ...(await original<object>()), $qyHttp: { requestGet: request, requestPost: request } }
})

function openBill(): AnyBill {
  const family = defineCloudFamily<{ id?: string }, BillLine & { tax?: number }, 'stockOrderBill4cld'>({
    ...{ title: '', list: 'list', details: 'details', create: 'create', rights: 'stockOrderBill4cld' },
    operations: 'stockOrderBill4cld',
  })
  let bill: AnyBill | undefined
  mount({
    setup() {
      const leaving = { applies: () => false, message: '', instead: [] }
      bill = useCloudBill(family, { actions: [], leaving, readParams: () => rights })
        .bill as object as AnyBill
      return () => ''
    },
  })
  return bill as AnyBill
}

it('reads the tax rates before the first bill on a device, since 0.5 could mean 50 % or 0.5 %', async () => {
  const bill = openBill()
  await vi.waitFor(() => expect(bill.lines).toMatchObject([{ tax: 0.005 }]))
  expect(store.taxes).toHaveLength(2)
})

it('requests a bill, its rights and its parameters together, and shows the bill only when all are there', async () => {
  asked.length = 0
  let answer = () => {}
  rights = new Promise((resolve) => (answer = resolve))
  const bill = openBill()
  await flushPromises()
  expect(asked).toHaveLength(2)
  expect([bill.stage, bill.lines]).toEqual(['awaited', []])
  answer()
  await vi.waitFor(() => expect(bill.lines).toHaveLength(1))
})

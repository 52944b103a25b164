import { expect, it } from 'vitest'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { useTransitionName } from './transition'

store.loginer.loginFlag = 'token'

it('shows the first screen at once, slides on from the right, and back from the left', async () => {
  for (const name of ['login', 'stockInBill', 'stockInBillDetails']) {
    router.addRoute({ name, path: `/${name}`, component: { render: () => null } })
  }
  const names: string[] = []
  for (const path of [
    '/',
    '/stockInBill',
    '/stockInBillDetails?orderId=1',
    '/stockInBillDetails?orderId=2',
    '/stockInBillDetails?orderId=1',
    '/stockInBill',
    '/login',
  ]) {
    await router.push(path)
    names.push(useTransitionName().value.replace('page-fade-in-', ''))
  }
  expect(names).toEqual(['page-next', 'right', 'right', 'right', 'left', 'left', 'left'])
})

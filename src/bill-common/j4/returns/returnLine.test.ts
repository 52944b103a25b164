import { expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { returnMoney, roundReturned } from './returnLine'

it('returns half of the goods for half of their money', () => {
  store.SETSTATE({ sysPointSize: 2 })
  const jars = { uuid: '', busUnitOutAmount: 300, taxPrice: 1000 / 300, outMoneyWithTax: 1000 }
  roundReturned(jars)
  returnMoney().changeAmount(Object.assign(jars, { busUnitOutAmount: 150 }))
  expect(jars.outMoneyWithTax).toBe(500)
})

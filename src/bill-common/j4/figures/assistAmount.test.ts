import { expect, it, vi } from 'vitest'
import { pressKey, type KeypadKey } from '@/core/pure/keypad'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import type { BillLine } from '../../lines'
import { completeAssist, typeAssistAmount } from './assistAmount'
import { countedLine } from '../lines/countIntoBill'
import { j4Picker } from '../lines/j4Picker'

interface Line extends BillLine {
  amount?: number
  assistUnitAmount?: number | string | null
}

const goodsDTO = { id: 'rice', hasAssistUnit: true, assistUnit: 'sack', assistUnitRatio: 50 }
const nothing = () => {}

it('hands over a typed second amount as a number, and none while second amounts are switched off', () => {
  store.SETSTATE({ sysPointSize: 2, systemParams: { sysOpenAssistUnitAmount: true } })
  const money = { followAmount: nothing, changeAmount: nothing, changeUnit: nothing }
  const picker = j4Picker<Line>({ amount: 'amount', money, url: '', body: {}, classField: '' })
  const row: Line = { uuid: 'a', goodsDTO, assistUnitAmount: '65' }
  picker.settle?.(row)
  expect(row.assistUnitAmount).toBe(65)

  const assistOf = () => countedLine({ ...row, giftFlag: true }, { id: 'h' })
  expect(assistOf()).toMatchObject({
    giftFlag: false,
    additional: { assistUnit: 'sack', assistUnitAmount: 65 },
  })
  store.SETSTATE({ systemParams: {} })
  expect(assistOf()).not.toHaveProperty('additional.assistUnit')
})

it('keeps the second amount when the unit changes, and fills in a missing one', () => {
  const rules = { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 0 }
  store.SETSTATE({ sysPointSize: 2, systemParams: rules })
  const inUnit = (assistUnitAmount: number) => {
    const row = { uuid: 'a', goodsDTO, unitDTO: { value: 100 }, amount: 3, assistUnitAmount }
    completeAssist(row, 'amount')
    return row.assistUnitAmount
  }
  expect([inUnit(5), inUnit(0)]).toEqual([5, 6])
})

it('cuts the decimals off a second amount that must be a whole number', () => {
  store.SETSTATE({ sysPointSize: 2, systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 1 } })
  const toast = vi.spyOn($qyToast, 'top').mockResolvedValue()
  const row = { uuid: 'a', goodsDTO, unitDTO: { value: 25 }, amount: 0, assistUnitAmount: '0' }
  for (const key of '2.5') {
    row.assistUnitAmount = pressKey(row.assistUnitAmount, key as KeypadKey)
    typeAssistAmount(row, 'amount')
  }
  expect(toast).toHaveBeenCalledWith('辅助数量不允许输入小数!')
  expect([Number(row.assistUnitAmount), row.amount]).toEqual([2, 4])
})

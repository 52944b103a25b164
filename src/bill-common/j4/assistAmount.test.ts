import { expect, it } from 'vitest'
import { store } from '@/core/state/store'
import type { BillLine } from '../lines'
import { countedLine } from './countIntoBill'
import { j4Picker } from './j4Picker'

interface Line extends BillLine {
  amount?: number
  assistUnitAmount?: number | string | null
}

const goodsDTO = { id: 'rice', hasAssistUnit: true, assistUnit: 'sack', assistUnitRatio: 50 }
const nothing = () => {}

it('hands a typed second amount over as a number, and adds none where it is switched off', () => {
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

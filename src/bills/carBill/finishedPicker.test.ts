import { expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { useKeystrokes } from '@/ui/rows/keystrokes'
import { finishedPicker } from './finishedPicker'
import type { Bill, Line } from './record'

it('calculates the money for the last second amount, whichever numbers the keypad has passed', () => {
  store.SETSTATE({ sysPointSize: 2, systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 1 } })
  const { changeAssist } = finishedPicker({ header: {} } as Bill)
  const row: Line = {
    ...{ uuid: '1', factCount: 10, assistUnitAmount: 0, price: 2, factMoney: 20 },
    ...{ unitDTO: { value: 1 }, goodsDTO: { hasAssistUnit: true, assistUnitRatio: 5 } },
  }
  const { type } = useKeystrokes()
  for (const assistUnitAmount of [7, 0, 7]) {
    type(row, 'assistUnitAmount', () => {
      if (row.assistUnitAmount !== assistUnitAmount) changeAssist?.(Object.assign(row, { assistUnitAmount }))
    })
  }
  expect(row).toMatchObject({ factCount: 35, factMoney: 70 })
})

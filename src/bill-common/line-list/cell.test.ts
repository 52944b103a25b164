import { expect, it } from 'vitest'
import type { BillLine } from '../lines'
import { repairZero } from './cell'

it('marks a line as edited when its amount of 0 is changed to 1', () => {
  const lines: (BillLine & { amount: number })[] = [
    { uuid: 'a', id: '1', amount: 0 },
    { uuid: 'b', id: '2', amount: 3 },
  ]
  for (const line of lines) repairZero(line, 'amount', '数量不能为0!')
  expect(lines).toMatchObject([{ amount: 1, changeType: 'edit' }, { amount: 3 }])
  expect(lines[1]?.changeType).toBeUndefined()
})

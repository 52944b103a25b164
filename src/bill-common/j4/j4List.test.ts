import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import type { BillLine } from '../lines'
import type { J4Family } from './j4Family'
import { isUnaudited, type J4Header } from './j4Header'
import {
  approvalRows,
  auditTab,
  auditTicked,
  businessPeriod,
  goodsRow,
  j4List,
  numberRow,
  type J4Form,
} from './j4List'

beforeEach(() => store.$reset())

const family = { requests: {} } as J4Family<J4Header, BillLine>
const options = {
  tabs: [auditTab],
  periods: [businessPeriod(), { label: '到货日期', begin: 'from', end: 'to', empty: '' as const }],
  rows: [...approvalRows({ approval: { billType: 1, isOn: () => true } }), goodsRow, numberRow],
}
const dates = { businessDateStart: expect.any(String), businessDateEnd: expect.any(String) }

it('sends fields without a choice as null or "", or leaves them out', () => {
  const sent = (omitsUnchosen?: boolean) => {
    const { filter } = j4List(family, { ...options, omitsUnchosen })
    return filter.body(filter.reset({}))
  }
  const always = { ...dates, from: '', to: '', viewState: null, progress: null, sysBillCode: null }
  expect(sent()).toEqual({ ...always, progressRoleId: null, goodsId: null })
  expect(sent(true)).toEqual(always)
})

it('leaves a passing choice out when the list is read again', () => {
  const { filter } = j4List(family, { ...options, passing: ['goodsId'] })
  const form = { ...filter.reset({}), goodsId: { id: 'g1' }, sysBillCode: 'RK' } as object
  expect(filter.body(form)).toMatchObject({ goodsId: 'g1', sysBillCode: 'RK' })
  expect(filter.body(form, true)).not.toHaveProperty('goodsId')
  expect(filter.body(form, true)).toMatchObject({ sysBillCode: 'RK' })
})

it('sets the tabs from the states of a to-do, and filters by its other fields alone', () => {
  const { applyPreset, filter } = j4List(family, options)
  const open = (preset: object) => {
    const choices: (string | null)[] = [null]
    let confirmed: Partial<J4Form> | undefined
    const confirm = (values: Partial<J4Form>) => (confirmed = values)
    applyPreset?.({ initFilter: true, billState: '0', ...preset }, { choices, confirm })
    return [...choices, confirmed && filter.body(confirmed)]
  }
  expect(open({})).toEqual(['0', undefined])
  const selectedProgRoleData = [{ id: 'r1' }, { id: 'r2' }]
  expect(open({ viewState: '1', viewStateName: '待处理', selectedProgRoleData })).toEqual([
    '0',
    { ...dates, viewState: '1', progressRoleId: 'r1,r2', progress: null },
  ])
})

it.each([
  ['refuses audited bills alone', [1], [['请选择未审核单据！']]],
  ['says nothing without a tick', [], []],
])('a batch audit of open bills %s', async (_name, states, told) => {
  const fail = vi.spyOn($qyToast, 'fail').mockReset().mockResolvedValue()
  const ticked = () => states.map((billState) => ({ id: 'A', billState }))
  await auditTicked(family, { among: isUnaudited }).run({ ticked } as never)
  expect(fail.mock.calls).toEqual(told)
})

import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import type { AmountRow } from '@/bill-common/line-list/cell'
import { useBillEditor } from '@/bill-common/useBillEditor'
import { actions } from './actions'
import { stockInBill } from './family'
import { lineCell } from './lineCell'
import type { Bill, Header, Line } from './record'

const actionRights = [
  ...['del', 'save', 'check', 'unCheck', 'reCheck', 'unReCheck', 'agree', 'weighState', 'refreshMoney'],
  ...['submitStoreBill', 'unSubmitStoreBill', 'agreedBill', 'refuseBill'],
]
const lineRights = ['editAmount', 'seeWithTaxMoney', 'editWithTaxMoney', 'shopInDZCImportMdfAmount']

function grant(functions: string[]): void {
  const codes = (held: string[]) => ({ shopStockInBill: Object.fromEntries(held.map((code) => [code, {}])) })
  store.SET_AUTH_LOCAL_JSON({ billAuth: codes(functions), billSysAuth: codes(['sysEnableApproval']) })
}

beforeEach(() => {
  store.$reset()
  grant([...actionRights, ...lineRights])
})

const open: Header = {
  id: 'b',
  billState: 0,
  billReState: 0,
  weightState: 0,
  progress: '-1',
  autoType: 1,
}

it.each<[string, Partial<Header>, boolean, string]>([
  ['a plain bill', {}, false, '删除 保存 审核 下发称重 刷新价格'],
  ['from the ordering system', { autoType: 10 }, false, '保存 审核'],
  ['being weighed', { weightState: 2 }, false, '取消称重'],
  [
    'reported by the supplier',
    { ediSendState: 3, stockType: 0, ediPriceFlag: '1' },
    false,
    '删除 保存 审核 拒绝EDI价格 下发称重 刷新价格',
  ],
  ['before its approval', { progress: '0' }, true, '删除 保存 下发称重 刷新价格 提交审批'],
  ['waiting for the user', { progress: '1', viewState: '1' }, true, '取消提交 审批通过 审批拒绝'],
  ['approved', { progress: '-2' }, true, '删除 审核'],
  ['refused', { progress: '-3' }, true, '删除 保存 下发称重 刷新价格 提交审批'],
  ['audited', { billState: 1 }, false, '反审 复审'],
  ['checked again', { billState: 1, billReState: 1 }, false, '取消复审'],
])('offers the actions of a bill: %s', (_case, fields, needsApproval, names) => {
  const bill = Object.assign(useBillEditor(stockInBill), { needsApproval })
  const offered = actions()
    .filter(({ right, shown }) => right && stockInBill.can(right) && shown?.({ ...open, ...fields }, bill))
    .map(({ text }) => text)
  expect(offered.join(' ')).toBe(names)
})

it('opens only header and lines of a refused bill', () => {
  const openParts = (fields: Partial<Header>) =>
    (['header', 'lines', 'editor'] as const).filter((part) =>
      stockInBill.isEditable({ ...open, ...fields }, part),
    )
  expect(openParts({})).toEqual(['header', 'lines', 'editor'])
  expect(openParts({ progress: '-3' })).toEqual(['header', 'lines'])
  expect(openParts({ progress: '1' })).toEqual([])
  expect(openParts({ weightState: 1 })).toEqual([])
})

function cellOf(header: Partial<Header>) {
  const { rows } = lineCell({ id: 'b', header: { ...open, ...header } } as Bill)
  return (field: string) => rows.find((row) => 'field' in row && row.field === field) as AmountRow<Line>
}

it('locks amounts that come from the scale or the ordering system', () => {
  const line: Line = { id: '1', uuid: '1', busUnitInAmount: 5 }
  const isLocked = (header: Partial<Header>, fields = {}) =>
    cellOf(header)('busUnitInAmount').locked?.({ ...line, ...fields })
  expect(isLocked({ weightState: 3 })).toBe(false)
  expect(isLocked({}, { isWeightSign: true })).toBe(true)
  expect(isLocked({ autoType: 10 })).toBe(true)
  expect(isLocked({ autoType: 10 }, { id: undefined })).toBe(false)

  grant(['editAmount'])
  expect(isLocked({ weightState: 3 })).toBe(true)
  expect(isLocked({ weightState: 3 }, { busUnitInAmount: 0 })).toBe(false)
})

it('keeps the unit of bills from the ordering system', () => {
  store.SETSTATE({ systemParams: { sysStockInChangeUnit: true } })
  const isFixed = (autoType: number) =>
    cellOf({ autoType })('busUnitInAmount').fixedUnit?.({ id: '1', uuid: '1' })
  expect([1, 10].map(isFixed)).toEqual([false, true])
})

it('recalculates the line from a typed amount, and removes its weighing mark', () => {
  store.SET_STATE_LOCAL_JSON({ systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 0 } })
  const line: Line = {
    uuid: '1',
    busUnitInAmount: 3,
    taxPrice: 2,
    weightState: 3,
    unitDTO: { value: 10 },
    goodsDTO: { hasAssistUnit: true, assistUnitRatio: 5 },
  }
  cellOf({})('busUnitInAmount').change?.(line)
  expect(line).toMatchObject({ inMoneyWithTax: 6, assistUnitAmount: 6, weightState: 0 })
})

it('counts missing goods as arrived while they have an amount', () => {
  const amount = cellOf({})('busUnitInAmount')
  const line: Line = { uuid: '1', shortageFlag: true }
  const flags = [5, '', 0].map((typed) => {
    line.busUnitInAmount = typed
    amount.change?.(line)
    return line.shortageFlag
  })
  expect(flags).toEqual([false, false, true])
})

it('keeps the amount of bills from the ordering system when the second amount changes', () => {
  const params = { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 1 }
  store.SET_STATE_LOCAL_JSON({ systemParams: params })
  const type = (autoType: number) => {
    const line: Line = {
      ...{ id: '1', uuid: '1' },
      busUnitInAmount: 5,
      unitDTO: { value: 1 },
      goodsDTO: { hasAssistUnit: true, assistUnitRatio: 10 },
      additional: { assistUnit: '箱', assistUnitAmount: 2 },
    }
    cellOf({ autoType })('assistUnitAmount').change?.(line)
    return line.busUnitInAmount
  }
  expect([type(1), type(10)]).toEqual([20, 5])
})

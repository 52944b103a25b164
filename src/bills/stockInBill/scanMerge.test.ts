import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { sheet } from '@/ui/popups/choices'
import { Stopped } from '@/ui/messages'
import type { Line } from './record'
import { judgeQrLine, mergeQrLine, pickableLine } from './scanMerge'

const line = (uuid: string, fields: Partial<Line> = {}): Line => ({
  uuid,
  id: uuid,
  goodsDTO: { id: 'rice' },
  unitDTO: { id: 'bag', value: 1 },
  inHouseDTO: { id: 'kitchen' },
  busUnitInAmount: 3,
  price: 2,
  taxPrice: 2,
  ...fields,
})
const scan = (fields: Partial<Line> = {}) => line('', { id: undefined, busUnitInAmount: 2, ...fields })
const oil = { goodsDTO: { id: 'oil' } }

beforeEach(() => {
  store.$reset()
  store.SET_STATE_LOCAL_JSON({ sysPointSize: 2 })
})

it('finds the line for scanned goods, or the reason to refuse them', () => {
  const kitchen = [line('plain'), line('b1', { batchCode: 'B1' })]
  const freezer = line('far', { ...oil, batchCode: 'B2', inHouseDTO: { id: 'freezer' } })
  const lines = [...kitchen, freezer]
  const judge = (scanned: Line, missing?: string) => {
    const { line: found, refusal } = judgeQrLine(scanned, {
      held: kitchen,
      lines,
      houseId: 'kitchen',
      missing,
    })
    return refusal ?? found?.uuid
  }
  const taken = '该批次号已存在,不能扫码入库！'

  expect(judge(scan())).toBe('plain')
  expect(judge(scan({ batchCode: 'B1' }))).toBe('b1')
  expect(judge(scan({ batchCode: 'B2' }))).toBe(taken)
  expect(judge(scan({ unitDTO: { id: 'box' } }))).toBe('不能重复添加品项！')
  expect(judge(scan(oil))).toBeUndefined()
  expect(judge(scan({ ...oil, batchCode: 'B1' }))).toBe(taken)
  expect(judge(scan({ ...oil, batchCode: 'B1' }), '当前仓库无此品项！')).toBe('当前仓库无此品项！')
})

it('adds or replaces the amount as the user chooses, but replaces another batch without asking', async () => {
  async function merge(held: Line, scanned: Line, choice?: string) {
    const done = mergeQrLine(scanned, { held: [held], lines: [held], houseId: 'kitchen' })
    const chosen = sheet.actions.find(({ name }) => name === choice)
    if (chosen) sheet.answer(chosen)
    await done
    return held
  }

  const added = await merge(line('a'), scan({ batchCode: 'B1', productDate: 5 }), '累加数量')
  expect(added).toMatchObject({ busUnitInAmount: 5, inMoney: 10, batchCode: 'B1', productDate: 5 })
  expect(added).toMatchObject({ autoType: 3, changeType: 'edit' })
  const full = await merge(line('a'), scan({ busUnitInAmount: 99999999 }), '累加数量')
  expect(full.busUnitInAmount).toBe(99999999)
  expect((await merge(line('a'), scan(), '覆盖数量')).busUnitInAmount).toBe(2)
  expect((await merge(line('a', { batchCode: 'B1' }), scan({ batchCode: 'B9' }))).busUnitInAmount).toBe(2)

  const inOtherUnit = merge(line('a'), scan({ unitDTO: { id: 'box' } }))
  await expect(inOtherUnit).rejects.toBeInstanceOf(Stopped)
})

it('gives the picker a copy of a saved line, with a key of its own', () => {
  const box = scan({ unitDTO: { id: 'box', value: 6 }, goodsDTO: { id: 'rice', countValue: 2 } })
  const copy = pickableLine(box, [line('saved'), line('gone', { changeType: 'del' }), line('oil', oil)])
  expect(copy).toMatchObject({ busUnitInAmount: 3, goodsDTO: { countValue: 12 } })
  expect(copy).not.toHaveProperty('id')
  expect(copy.uuid).not.toBe('saved')

  for (const lines of [[], [line('one'), line('two')], [line('new', { id: undefined })]]) {
    expect(pickableLine(box, lines)).toBe(box)
  }
})

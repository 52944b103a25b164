import { beforeEach, expect, it } from 'vitest'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'

import { materialChanges, processing } from './family'
import type { FinishedLine, MaterialLine } from './record'
import {
  changeMaterialUnit,
  changeOutput,
  changeOutputUnit,
  openMaterials,
  readFinished,
  takeBom,
} from './rules'

const unit = (value: number, name = String(value)) => ({ id: name, name, value })
const material = (uuid: string, more: Partial<MaterialLine> = {}): MaterialLine => ({
  uuid,
  goodsDTO: { id: uuid },
  unitDTO: unit(1),
  crude: 0.5,
  factCount: 9,
  ...more,
})
const saved = (uuid: string, more: Partial<MaterialLine> = {}) => material(uuid, { id: uuid, ...more })
const finished = (more: Partial<FinishedLine> = {}): FinishedLine => ({
  uuid: 'sauce',
  id: 'sauce',
  goodsDTO: { id: 'sauce' },
  unitDTO: unit(1),
  price: 2,
  tax: 0.13,
  factCount: 36,
  ...more,
})

const letMaterialsFollow = () =>
  store.SET_AUTH_LOCAL_JSON({
    billAuth: {},
    billSysAuth: { carBill: { sysCarBillChangeAmount: { functionCode: '' } } },
  })

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2 })
})

it.each([false, true])('carries an output to money and materials (they follow: %s)', (follow) => {
  if (follow) letMaterialsFollow()
  const rows = [saved('chili'), saved('oil', { changeType: 'del' }), material('salt', { crude: undefined })]
  const line = finished({ factCount: 4, bomDetail: rows })
  changeOutput(line)
  expect(line).toMatchObject({ factMoney: 8, taxInMoney: 1.04 })
  expect(rows.map(({ theoryCount, changeType }) => [theoryCount, changeType])).toEqual([
    [2, 'edit'],
    [2, 'del'],
    [0, undefined],
  ])
  expect(rows.map(({ factCount }) => factCount)).toEqual(follow ? [2, 2, 0] : [9, 9, 9])
})

it('keeps the worth of goods and their materials in another unit, and restores them with the old one', () => {
  const line = finished({ factCount: 7, bomDetail: [saved('chili')] })
  changeOutputUnit(line, unit(12))
  expect(line).toMatchObject({ factCount: 0.58, price: 24, factMoney: 13.92, changeType: 'edit' })
  expect(line.bomDetail).toMatchObject([{ crude: 6, theoryCount: 3.48, changeType: 'edit' }])
  changeOutputUnit(line, unit(1))
  expect(line).toMatchObject({ factCount: 7, price: 2, factMoney: 14 })
  expect(line.bomDetail).toMatchObject([{ crude: 0.5, theoryCount: 3.5 }])
})

it('finds the right materials for the amount that is typed after a unit has left none', () => {
  const line = finished({ factCount: 1, factMoney: 2, bomDetail: [saved('chili', { theoryCount: 0.5 })] })
  changeOutputUnit(line, unit(1000))
  expect(line).toMatchObject({ factCount: 0, unitDTO: { value: 1000 }, factMoney: 2 })
  expect(line.bomDetail).toMatchObject([{ theoryCount: 0.5 }])
  line.factCount = 2
  changeOutput(line)
  expect(line.factMoney).toBe(4000)
  expect(line.bomDetail).toMatchObject([{ theoryCount: 1000 }])
})

it('takes the materials and the unit of another recipe, and deletes the former ones', () => {
  const line = finished({ factCount: 3, factMoney: 6, bomDetail: [saved('chili'), material('salt')] })
  takeBom(line, {
    id: 'big',
    unitDTO: unit(6),
    bomDetail: [material('', { goodsDTO: { id: 'chili' }, crude: 3 })],
  })
  expect(line).toMatchObject({
    factCount: 3,
    factMoney: 6,
    price: 12,
    unitDTO: { value: 6 },
    bomDTO: { id: 'big' },
  })
  expect(line.bomDetail).toMatchObject([
    { id: 'chili', changeType: 'del' },
    { theoryCount: 9, factCount: 9, changeType: 'add' },
  ])
  expect(new Set(line.bomDetail?.map(({ uuid }) => uuid)).size).toBe(2)
})

it('finds the price of audited goods, and leaves it where there is no amount', () => {
  const read = (more: Partial<FinishedLine>, audited = true) => readFinished(finished(more), audited).price
  expect(read({ factCount: 3, sumMoney: 10 })).toBe(3.33)
  expect(read({ factCount: 0, sumMoney: 10 })).toBe(2)
  expect(read({ factCount: 3, sumMoney: 10 }, false)).toBe(2)
})

it('works out the money of materials when they are opened', () => {
  const line = finished({
    bomDetail: [saved('chili', { referencePrice: 0.036, factCount: 250, factMoney: 99 })],
  })
  expect(openMaterials(line, false)).toMatchObject([
    { price: 0.04, factMoney: 9, planMoney: 0, theoryCount: 0 },
  ])
  expect(openMaterials(line, true)).toMatchObject([{ price: 0.4, factMoney: 99 }])
})

it('converts a material with its usage and its price, unless nothing would be left', () => {
  const line = saved('chili', { factCount: 2, theoryCount: 1.5, referencePrice: 3, crude: 0.25 })
  changeMaterialUnit(line, unit(0.001, 'g'))
  expect(line).toMatchObject({ factCount: 2000, theoryCount: 1500, referencePrice: 0.003, crude: 250 })
  changeMaterialUnit(line, unit(1, 'kg'))
  expect(line).toMatchObject({ factCount: 2, theoryCount: 1.5, referencePrice: 3, crude: 0.25 })
  changeMaterialUnit(line, unit(10_000, 'load'))
  expect(line).toMatchObject({ factCount: 0, unitDTO: { name: 'kg' }, crude: 0.25, changeType: 'edit' })
})

it('sends materials by their own marks, or by that of goods that come and go', () => {
  const rows = (name: string) =>
    (['add', 'edit', 'del', undefined] as const).map((changeType) =>
      material(`${name} ${changeType}`, { changeType }),
    )
  const marks = [undefined, 'edit', 'add', 'del'] as const
  const changes = materialChanges(
    marks.map((changeType) => finished({ changeType, bomDetail: rows(`${changeType}`) })),
  )
  const names = (list: { goodsDTO?: object | null }[] | null) =>
    list?.map(({ goodsDTO }) => (goodsDTO as { id: string }).id)
  expect(names(changes.bomDetailAdd)).toEqual([
    'undefined add',
    'edit add',
    ...rows('add').map(({ uuid }) => uuid),
  ])
  expect(names(changes.bomDetailMdf)).toEqual(['undefined edit', 'edit edit'])
  expect(names(changes.bomDetailDel)).toEqual([
    'undefined del',
    'edit del',
    ...rows('del').map(({ uuid }) => uuid),
  ])
  expect(materialChanges([finished()])).toEqual({
    bomDetailAdd: null,
    bomDetailDel: null,
    bomDetailMdf: null,
  })
})

it('knows new materials again when the answer to a save was lost', () => {
  const sent = finished({ bomDetail: [saved('chili'), material('salt', { changeType: 'add' })] })
  const line = deepCopy(sent)
  line.bomDetail?.push(material('oil', { changeType: 'add' }))
  const stored = finished({ bomDetail: [saved('chili'), material('salt', { id: 'stored' })] })
  processing.followLine?.(line, sent, stored)
  expect(materialChanges([line])).toMatchObject({
    bomDetailAdd: [{ goodsDTO: { id: 'oil' } }],
    bomDetailMdf: [{ id: 'stored' }],
  })
})

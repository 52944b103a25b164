import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { lineOfQuotation, missingQuotes, takeLowest, takeLowestInSum, takeSupplier } from './quotes'
import type { Line } from './record'

beforeEach(() => store.SETSTATE({ sysPointSize: 2 }))

const a = { id: 'a', name: 'A' }
const b = { id: 'b', name: 'B' }
const nobody = { id: '', name: '' }
const goods = (code: string, name: string) => ({ id: code, code, name })
const cheap = { supplier: a, price: 11.304, noTaxPrice: 10.004, taxes: 0.13 }
const dear = { supplier: b, price: 12, noTaxPrice: 12, taxes: 0 }

it('presets the lowest quote, and switches to that of the cheapest supplier and back', () => {
  const line = lineOfQuotation({ uuid: 'u', id: 'Q1', billId: 'Q', minSeller: cheap, sumMinSeller: dear })
  expect(line).toMatchObject({ preDetailId: 'Q1', supplier: a, price: 11.3, noTaxPrice: 10, taxes: 0.13 })
  expect(line).not.toHaveProperty('id')
  expect(line).not.toHaveProperty('billId')
  takeLowestInSum(line)
  expect(line).toMatchObject({ supplier: b, price: 12, noTaxPrice: 12, taxes: 0, changeType: 'add' })
  takeLowest(line)
  expect(line).toMatchObject({ supplier: a, price: 11.3, noTaxPrice: 10, taxes: 0.13 })
})

it('has no supplier and no price if there is no quote', () => {
  const line = lineOfQuotation({ uuid: 'u', id: 'Q1' })
  const unpriced = { supplier: nobody, price: 0, noTaxPrice: 0, taxes: '' }
  expect(line).toMatchObject({ ...unpriced, minPrice: '' })
  Object.assign(line, { id: 'L1', changeType: undefined, price: 5 })
  takeLowest(line)
  expect(line).toMatchObject({ ...unpriced, changeType: 'edit' })
})

it('leaves lines alone if the chosen supplier has not quoted for them', () => {
  const lines: Line[] = ['1', '2'].map((code) => ({
    ...{ uuid: code, id: code, price: 1 },
    goodsDTO: goods(code, ''),
  }))
  takeSupplier(lines, { ...b, supplierGoodsPrice: [{ ...dear, goodsDTO: goods('2', '') }] })
  expect(lines).toMatchObject([{ price: 1 }, { price: 12, supplier: b, changeType: 'edit' }])
  expect(lines[0]?.changeType).toBeUndefined()
  takeSupplier(lines, { ...a, supplierGoodsPrice: null })
  expect(lines[1]?.supplier).toEqual(b)
})

it('names the suppliers that can not be compared', () => {
  const none = (supplier: object) => ({ supplier, price: 3, noTaxPrice: 0 })
  const lines: Line[] = [
    { uuid: '1', goodsDTO: goods('01', '苹果'), seller: [none(a), dear] },
    { uuid: '2', goodsDTO: goods('02', '梨'), seller: [dear, { supplier: a, price: '' }] },
    { uuid: '3', goodsDTO: goods('03', '桃'), seller: [none(b)] },
    { uuid: '4', goodsDTO: goods('04', '杏') },
  ]
  expect(missingQuotes(lines)).toBe('A未提供01苹果、02梨报价, B未提供03桃报价，无法比价')
  expect(missingQuotes(lines.slice(3))).toBe('')
})

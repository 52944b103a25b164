import { expect, it, vi } from 'vitest'
import { $qyStateMiddleware, $qyTypeMiddleware } from './states'
import type { CommonTypeName } from './stateTables'

const { stateIs, getStateVal, getStateName, getStateList } = $qyStateMiddleware

it('tells whether a value is the code of one of the keys', () => {
  expect(stateIs('stateCld')(['unSubmit', 'returned'])(4)).toBe(true)
  expect(stateIs('stateCld')('checked')('1')).toBe(false)
  expect(stateIs('stateCld')()('0')).toBe(false)
  expect(stateIs('reState')('all')(null)).toBe(false)
})

it('finds codes and labels', () => {
  expect(getStateVal('weightStateCld')('all')).toBeNull()
  expect(getStateName('sendStateCld')('5')).toBe('被退回')
  expect(getStateName('reState')('0')).toBeUndefined()
  expect(getStateList('sortingState')).toEqual([
    { id: '0', name: '待分拣' },
    { id: '1', name: '分拣中' },
    { id: '2', name: '已分拣' },
  ])
})

it('finds option types by their id as text', () => {
  const { getCommonTypeItemById, getCommonTypeList, isCommonType } = $qyTypeMiddleware
  expect(getCommonTypeItemById('costType')(null).name).toBe('全部')
  expect(getCommonTypeItemById('checkWay')('1').name).toBe('合批')
  expect(getCommonTypeItemById('checkWay')(7)).toEqual({})
  expect(isCommonType('costType')('all')(null)).toBe(true)
  expect(isCommonType('costType')(['all'])(0)).toBe(false)

  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(getCommonTypeList('colours' as CommonTypeName)).toBeUndefined()
  expect(warn).toHaveBeenCalledOnce()
})

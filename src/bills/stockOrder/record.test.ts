import { expect, it } from 'vitest'
import { isOwn, may } from './record'

it.each([null, undefined])(
  'shows prices of an order of unknown kind (%s) by the rights for own orders',
  (stockType) => {
    expect(isOwn({ stockType })).toBe(true)
    expect(may({ stockType }, 'price')).toBe(false)
    expect(may({ stockType: 2 }, 'price')).toBe(true)
  },
)

import { expect, it } from 'vitest'
import { getAppType } from './appType'

it('tells the kind of server by its address', () => {
  const addresses = ['a.vovad.test', 'a.vovad.test/j4', 'a.test', '']
  expect(addresses.map(getAppType)).toEqual(['cld', 'j4', 'j4', 'j4'])
})

import { expect, test } from 'vitest'
import { queryString } from './queryString'

test.each([
  [
    { m: 'x', keyword: null, start: undefined, size: 0, flag: false, empty: '' },
    'm=x&size=0&flag=false&empty=',
  ],
  [{ t: '2024-05-01 08:30', mail: 'a@b,c$[1]' }, 't=2024-05-01+08:30&mail=a@b,c$[1]'],
  [{ word: '100%40 & 牛+肉=' }, 'word=100%2540+%26+%E7%89%9B%2B%E8%82%89%3D'],
  [{ ids: ['a', 'b'], at: new Date(0) }, 'ids[]=a&ids[]=b&at=1970-01-01T00:00:00.000Z'],
  [{ house: { id: 1 } }, 'house=%7B%22id%22:1%7D'],
])('writes %o as the server reads it', (parameters, text) => {
  expect(queryString(parameters)).toBe(text)
})

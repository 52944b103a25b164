import { createContext, runInContext } from 'node:vm'
import { expect, it } from 'vitest'
import { buildFallbacks } from './fallbacks'
import { oldest } from './range'

/**
 * Simulates an engine that lacks these functions, whose `sort` changes the order of equal items in long lists, and
 * which leaves out fields of records with symbols. It calls itself by the name of the oldest one, since some
 * fallbacks go by that.
 */
async function oldEngine() {
  const navigator = { userAgent: `Chrome/${oldest.chromium}.0` }
  const context = createContext({ setTimeout, navigator })
  runInContext(
    `var window = globalThis
     for (const name of ['at', 'flat', 'flatMap', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'])
       delete Array.prototype[name]
     for (const name of ['at', 'matchAll', 'replaceAll']) delete String.prototype[name]
     delete Object.fromEntries, delete Object.hasOwn, delete Promise.allSettled
     const stable = Array.prototype.sort
     Array.prototype.sort = function (compare) {
       return stable.call(this.reverse(), compare)
     }
     for (const name of ['entries', 'values']) {
       const all = Object[name]
       Object[name] = (record) => all(record).slice(Object.getOwnPropertySymbols(record).length)
     }
     class Element {
       scrollIntoView(options) {
         Element.scrolled = options
       }
     }
     window.Element = Element`,
    context,
  )
  runInContext(await buildFallbacks(), context)
  return context
}

const engine = await oldEngine()

it.each([
  `[1, 2, 3].at(-1) + 'abc'.at(0) + [].at(-1)`,
  `[1, [2, [3, [4]]], [], , 5].flat()`,
  `[[1, [2, [3]]]].flat(Infinity)`,
  `[1, 2].flatMap((n) => [n, [n]])`,
  `[1, 2, 3, 4].findLast((n) => n % 2 === 1)`,
  `[[3, 1, 2].toSorted(), [3, 1].toReversed(), [1, 2, 3].toSpliced(1, 1, 9), [1, 2].with(-1, 5)]`,
  `Array.from({ length: 30 }, (_, n) => ({ n })).sort((a, b) => (a.n % 3) - (b.n % 3))`,
  `[3, undefined, 10, 1].sort((a, b) => a - b)`,
  `[3, 10, 1].sort()`,
  `[...'a1b22'.matchAll(/([a-z])(\\d)/g)].map((found) => [...found, found.index])`,
  `[...'aaa'.matchAll(/x*/g)].length`,
  `'a.b.c'.replaceAll('.', '-') + 'a.b'.replaceAll(/[ab]/g, (found) => found + found)`,
  `Object.fromEntries(new Map([['a', 1], ['b', 2]]))`,
  `[Object.entries({ [Symbol()]: 1, a: 2 }), Object.values({ [Symbol()]: 1, a: 2 })]`,
  `Object.hasOwn({ a: 1 }, 'a') && !Object.hasOwn({}, 'toString')`,
  `Promise.allSettled([1, Promise.reject(2)])`,
  `Promise.race([1]).finally(() => {})`,
  `(async () => 1)().then((n) => n + 1).finally(() => {})`,
])('answers as a new engine does: %s', async (expression) => {
  const answer = async (context: object) => JSON.stringify(await runInContext(expression, context))
  expect(await answer(engine)).toBe(await answer(createContext()))
})

it('scrolls sideways no further than needed, unless told to', () => {
  const scroll = (options: string) =>
    runInContext(`new Element().scrollIntoView(${options}), Element.scrolled`, engine)
  expect(scroll(`{ block: 'center' }`)).toEqual({ block: 'center', inline: 'nearest' })
  expect(scroll(`{ inline: 'center' }`)).toEqual({ inline: 'center' })
  expect(scroll('false')).toBe(false)
})

import type { Page } from '@playwright/test'

/** Slows the processor down, so that measurements on a fast machine resemble a cheap phone. */
export async function slowDown(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/** Prints a measurement. `aim` is the highest acceptable value; exceeding it doesn't fail the test. */
export function report(name: string, value: number, unit: string, aim?: number): void {
  const verdict =
    aim === undefined ? '' : `  (aim ${Number(aim.toFixed(1))}: ${value <= aim ? 'met' : 'MISSED'})`
  console.log(`  ${name.padEnd(44)} ${value.toFixed(1).padStart(9)} ${unit}${verdict}`)
}

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN

/** Changes responses of the practice server; `change` receives their `data`. */
export const rewrite = <Data>(page: Page, address: RegExp, change: (data: Data) => void) =>
  page.route(address, async (route) => {
    const response = await route.fetch()
    const json = await response.json()
    change(json.data)
    await route.fulfill({ response, json })
  })

/** Repeats the records up to the given number, each with a new id. */
export const repeat = (records: object[], count: number) =>
  Array.from({ length: count }, (_, index) => ({ ...records[index % records.length], id: `r${index}` }))

/** Changes the number of lines of the next bill that is opened. */
export const lengthen = (page: Page, count: number) =>
  rewrite<{ storeBills: [{ details: object[] }] }>(
    page,
    /\/stockinbills\/bill\w+\/users\/\w+\?loginFlag/,
    ({ storeBills: [bill] }) => {
      bill.details = repeat(bill.details, count)
    },
  )

/** Scrolls through the whole list and back, like a user who works through it. */
export const scrollThrough = (page: Page, selector: string) =>
  page.evaluate(async (inside) => {
    const all = [...document.querySelectorAll('.lo-app-container')]
    const scroller = all.findLast((element) => element.querySelector(inside))
    if (!scroller) throw new Error(`nothing to scroll holds ${inside}`)
    const frame = () => new Promise(requestAnimationFrame)
    for (let top = 0; top < scroller.scrollHeight; top += 600) {
      scroller.scrollTop = top
      await frame()
    }
    scroller.scrollTop = 0
    for (let wait = 0; wait < 10; wait++) await frame()
  }, selector)

/**
 * Returns the milliseconds of work, including layout, for each of a series of inputs. `act` runs in the page
 * with the element and the turn's number.
 */
export const workOn = <Target extends HTMLElement>(
  page: Page,
  selector: string,
  act: (element: Target, turn: number) => void,
  turns: number,
): Promise<number[]> =>
  page.evaluate(
    async ([place, source, count]) => {
      const run = new Function(`return ${source}`)() as (element: Element | undefined, turn: number) => void
      const times = []
      for (let turn = 0; turn < count; turn++) {
        const element = [...document.querySelectorAll<HTMLElement>(place)].find((found) => found.offsetParent)
        const begin = performance.now()
        run(element, turn)
        // Runs after the page's own microtasks.
        await new Promise<void>((resolve) => queueMicrotask(() => queueMicrotask(resolve)))
        document.body.getBoundingClientRect()
        times.push(performance.now() - begin)
        for (let wait = 0; wait < 3; wait++) await new Promise(requestAnimationFrame)
      }
      return times
    },
    [selector, act.toString(), turns] as const,
  )

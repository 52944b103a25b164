import type { Page } from '@playwright/test'

/** What a user waits for is measured with the processor slowed: a fast machine would hide what a cheap phone suffers from. */
export async function slowDown(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/** Prints a figure. The aim is the highest value that is still fine; to miss it fails nothing. */
export function report(name: string, value: number, unit: string, aim?: number): void {
  const verdict =
    aim === undefined ? '' : `  (aim ${Number(aim.toFixed(1))}: ${value <= aim ? 'met' : 'MISSED'})`
  console.log(`  ${name.padEnd(44)} ${value.toFixed(1).padStart(9)} ${unit}${verdict}`)
}

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN

/** Changes what the practice server answers: `change` gets the answer's data. */
export const rewrite = <Data>(page: Page, address: RegExp, change: (data: Data) => void) =>
  page.route(address, async (route) => {
    const response = await route.fetch()
    const json = await response.json()
    change(json.data)
    await route.fulfill({ response, json })
  })

/** The records again and again, until there are enough of them, each with an id of its own. */
export const repeat = (records: object[], count: number) =>
  Array.from({ length: count }, (_, index) => ({ ...records[index % records.length], id: `r${index}` }))

/** Gives the bill that is opened next another number of lines. */
export const lengthen = (page: Page, count: number) =>
  rewrite<{ storeBills: [{ details: object[] }] }>(
    page,
    /\/stockinbills\/bill\w+\/users\/\w+\?loginFlag/,
    ({ storeBills: [bill] }) => {
      bill.details = repeat(bill.details, count)
    },
  )

/** Scrolls through all that there is, as a user does who works down a list, and back. */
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
 * Milliseconds that the page works on each of some inputs, its layout included. `act` runs in the page and gets the
 * element and the number of the turn.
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
        // The last of the page's own steps that follow at once.
        await new Promise<void>((resolve) => queueMicrotask(() => queueMicrotask(resolve)))
        document.body.getBoundingClientRect()
        times.push(performance.now() - begin)
        for (let wait = 0; wait < 3; wait++) await new Promise(requestAnimationFrame)
      }
      return times
    },
    [selector, act.toString(), turns] as const,
  )

import { expect, test, type Page } from '@playwright/test'

test.beforeEach(async ({ page }) => {
  await page.goto('/src/gallery/?section=VirtualTable')
  await page.locator('.lo-table-row[data-index="0"]').first().waitFor()
})

async function fling(page: Page, xDistance: number, yDistance: number): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Input.synthesizeScrollGesture', { x: 250, y: 350, xDistance, yDistance, speed: 9000 })
}

test('a fling is never thrown back while other rows are drawn', async ({ page }) => {
  const places = await page.locator('.scroller').evaluateHandle((scroller) => {
    const seen: number[] = []
    scroller.addEventListener('scroll', () => seen.push(scroller.scrollTop))
    return seen
  })
  await fling(page, 0, -9000)
  const seen = await places.jsonValue()
  expect(seen.at(-1)).toBeGreaterThan(1000)
  expect(seen).toEqual(seen.toSorted((one, other) => one - other))
})

test('rows are level with their frozen names, wherever a fling ends', async ({ page }) => {
  await fling(page, 0, -9000)
  await fling(page, -1500, 0)
  await fling(page, 0, 3333)

  // Finds the row that a finger would hit: in the frozen column, in the middle of the table and at its end.
  const findRows = () =>
    page.evaluate(() =>
      [40, 200, 360].map((left) => {
        const row = document.elementFromPoint(left, 350)?.closest<HTMLElement>('[data-index]')
        return { index: row?.dataset.index, top: row?.getBoundingClientRect().top }
      }),
    )
  // The table keeps scrolling after the finger has lifted.
  let rows = await findRows()
  const isAtRest = async () => {
    const before = rows
    rows = await findRows()
    return JSON.stringify(rows) === JSON.stringify(before)
  }
  await expect.poll(isAtRest, { intervals: [200] }).toBe(true)

  const [name] = rows
  expect(Number(name?.index)).toBeGreaterThan(10)
  expect(rows).toEqual([name, name, name])
})

test('dragging the edge of a header widens its column, and a tap there sorts by it', async ({ page }) => {
  const head = page.locator('.lo-table-head-cell', { hasText: '数量1' }).first()
  const width = async () => Math.round((await head.boundingBox())?.width ?? 0)
  const drag = async (distance: number) => {
    const box = await head.locator('.handle').boundingBox()
    if (!box) throw new Error('no handle')
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x + distance, y)
    await page.mouse.up()
  }
  await drag(1)
  expect(await width()).toBe(120)
  await expect(page.locator('.marks.up')).toHaveCount(1)
  await drag(50)
  await expect.poll(width).toBe(170)
  await drag(-400)
  await expect.poll(width).toBe(30)
  await expect(page.locator('.marks.up')).toHaveCount(1)
  await expect(page.locator('.guide')).toHaveCount(0)
})

test('a turned phone shows more of the table, not a larger one', async ({ page }) => {
  const head = page.locator('.lo-table-head-cell').last()
  const size = async () => {
    const box = await head.boundingBox()
    return [box?.width, box?.height].map((length) => Math.round(length ?? 0))
  }
  const upright = await size()
  await page.setViewportSize({ width: 667, height: 375 })
  await expect.poll(size).toEqual(upright)
})

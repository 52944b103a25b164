import type { Page } from '@playwright/test'

/** Texts that are cut on purpose, and why. */
const meantToBeCut: Record<string, string> = {
  '.goods-name': 'two names that begin alike differ in what is left, and the line editor shows all of it',
  '.keypad-line .title': 'names the goods in the row above the keypad',
  '.van-swipe-cell__right': 'waits beside its line until that is swiped',
  '.van-picker': 'turns under the finger',
}

/**
 * What a user can't read on the topmost page as it is now: texts that are cut, that lie over each other, or that
 * break inside a number, a short word or the label of a button. Runs in the page, without what surrounds it here.
 */
async function findUnreadable({ size: textSize, meant }: { size: string; meant: string }): Promise<string[]> {
  document.documentElement.dataset.fontSizeType = textSize
  // Rows that are measured by code settle in the next frame.
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))

  const found = new Set<string>()
  const pages = [...document.querySelectorAll('.van-popup')].filter((popup) => popup.checkVisibility())
  const root = pages.at(-1) ?? document.body

  interface Box {
    left: number
    right: number
    top: number
    bottom: number
  }

  const styles = new Map<Element, CSSStyleDeclaration>()
  const boxes = new Map<Element, Box>()
  function once<Value>(
    known: Map<Element, Value>,
    element: Element,
    make: (element: Element) => Value,
  ): Value {
    const value = known.get(element) ?? make(element)
    known.set(element, value)
    return value
  }
  const styleOf = (element: Element) => once(styles, element, (one) => getComputedStyle(one))
  const boxOf = (element: Element) => once(boxes, element, (one) => one.getBoundingClientRect())

  function report(what: string, text: string, element: Element): void {
    const names = [element.parentElement, element].map((one) => `${one?.localName}.${one?.classList[0]}`)
    found.add(`${what} in ${names.join(' > ')}: ${text.trim()}`)
  }

  /** The part of a text that shows, and whether the rest of it is out of reach. */
  function clip(text: Box, element: Element, slack: number): Box & { isCut: boolean } {
    const { left, right, top, bottom } = text
    const seen = { left, right, top, bottom, isCut: false }
    let canScroll = { x: false, y: false }
    for (let around: Element | null = element; around; around = around.parentElement) {
      const { display, overflowX, overflowY } = styleOf(around)
      if (display === 'inline' || (overflowX === 'visible' && overflowY === 'visible')) continue
      const box = boxOf(around)
      canScroll = {
        x: canScroll.x || (/auto|scroll/.test(overflowX) && around.scrollWidth > around.clientWidth),
        y: canScroll.y || /auto|scroll/.test(overflowY),
      }
      const isOver = {
        x: text.right > box.right + 1 || text.left < box.left - 1,
        y: text.bottom > box.bottom + slack || text.top < box.top - slack,
      }
      seen.isCut ||= (isOver.x && !canScroll.x) || (isOver.y && !canScroll.y)
      seen.left = Math.max(seen.left, box.left)
      seen.right = Math.min(seen.right, box.right)
      seen.top = Math.max(seen.top, box.top)
      seen.bottom = Math.min(seen.bottom, box.bottom)
    }
    return seen
  }

  const range = document.createRange()
  function linesOf(node: Text, from = 0, to = node.length): DOMRect[] {
    range.setStart(node, from)
    range.setEnd(node, to)
    const lines: DOMRect[] = []
    for (const rect of range.getClientRects()) {
      const last = lines.at(-1)
      if (rect.width === 0) continue
      if (last && Math.abs(last.top - rect.top) < rect.height / 2) last.width = rect.right - last.left
      else lines.push(DOMRect.fromRect(rect))
    }
    return lines
  }

  const shown: (Box & { text: string; element: Element })[] = []
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const node = texts.currentNode as Text
    const element = node.parentElement
    const text = node.data.trim()
    if (!element || !text || !element.checkVisibility({ visibilityProperty: true })) continue
    const size = parseFloat(styleOf(element).fontSize)
    const lines = linesOf(node)
    const clipped = lines.map((line) => clip(line, element, size / 3))
    const isMeant = element.closest(meant)
    if (!isMeant && clipped.some(({ isCut }) => isCut)) report('cut', text, element)
    for (const box of isMeant ? [] : clipped) {
      if (box.right - box.left > 2 && box.bottom - box.top > 5) shown.push({ ...box, text, element })
    }

    const label = element.closest('.van-button, .bill-btn button')
    const isSplit = lines.length > 1 && text.length < 7 && lines.some(({ width }) => width < size * 1.5)
    if (isSplit || (label && lines.length > 1)) report('broken', text, element)
    // Numbers and dates, and a unit at the end.
    for (const { 0: whole, index } of node.data.matchAll(/\d[\d.,:/-]*[\d%]|(?<=\d )[^\d\s]{1,3}$/g)) {
      if (linesOf(node, index, index + whole.length).length > 1) report('broken', text, element)
    }
  }

  for (const [index, one] of shown.entries()) {
    for (const other of shown.slice(index + 1)) {
      const width = Math.min(one.right, other.right) - Math.max(one.left, other.left)
      const height = Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top)
      if (width > 2 && height > 5 && one.element !== other.element) {
        report('overlaid', `${one.text} | ${other.text}`, one.element)
      }
    }
  }

  const pen = document.createElement('canvas').getContext('2d')
  for (const field of root.querySelectorAll('input')) {
    if (!pen || !field.checkVisibility()) continue
    const { font, paddingLeft, paddingRight } = getComputedStyle(field)
    pen.font = font
    const text = field.value || field.placeholder
    const room = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight)
    if (pen.measureText(text).width > room + 1) report('cut', text, field)
  }
  return [...found]
}

/** What is unreadable on the present page, on phones of three widths and in the three text sizes of the settings. */
export async function unreadable(page: Page): Promise<string[]> {
  const found: Record<string, string[]> = {}
  const meant = Object.keys(meantToBeCut).join()
  for (const width of [320, 375, 414]) {
    await page.setViewportSize({ width, height: 667 })
    for (const size of ['normal', 'big', 'large']) {
      const faults = await page.evaluate(findUnreadable, { size, meant })
      for (const fault of faults) found[fault] = [...(found[fault] ?? []), `${width} ${size}`]
    }
  }
  return Object.entries(found).map(([fault, sizes]) => `${fault} (${sizes.join(', ')})`)
}

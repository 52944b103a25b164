import type { Page } from '@playwright/test'

/** Text that may be cut, and the reason. */
const meantToBeCut: Record<string, string> = {
  '.goods-name': 'the visible lines are enough to tell goods apart; the line editor shows the whole name',
  '.keypad-line .title': 'names the goods in the row above the keypad',
  '.van-swipe-cell__right': 'hidden beside its line until the line is swiped',
}

/** Disabled buttons may be faint and small. */
const inactive = 'button:disabled, [aria-disabled="true"]'

/**
 * Returns the unreadable texts on the topmost page: cut, overlapping, or broken inside a number, a short word
 * or a button's label. Runs in the page, so it can't use variables from outside.
 */
async function findUnreadable({ size: textSize, meant }: { size: string; meant: string }): Promise<string[]> {
  document.documentElement.dataset.fontSizeType = textSize
  // Rows whose height is set by code settle in the next frame.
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

  /** Returns the visible part of a text, and whether the rest can't be scrolled into view. */
  function clip(text: Box, element: Element, slack: number): Box & { isCut: boolean } {
    const { left, right, top, bottom } = text
    const seen = { left, right, top, bottom, isCut: false }
    let canScroll = { x: false, y: false }
    for (let around: Element | null = element; around; around = around.parentElement) {
      const { display, overflowX, overflowY } = styleOf(around)
      if (display === 'inline' || (overflowX === 'visible' && overflowY === 'visible')) continue
      const box = boxOf(around)
      const turns = around.matches('.van-picker-column')
      canScroll = {
        x: canScroll.x || (/auto|scroll/.test(overflowX) && around.scrollWidth > around.clientWidth),
        y: canScroll.y || turns || /auto|scroll/.test(overflowY),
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
    const isSplit =
      lines.length > 1 &&
      text.length < 7 &&
      (text.endsWith('：') || lines.some(({ width }) => width < size * 1.5))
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

  // A button that fills a row looks like the main one.
  for (const button of root.querySelectorAll('.bill-btn button:not(:only-child)')) {
    const { clientWidth: room = 0 } = button.parentElement ?? {}
    if (button.clientWidth > room * 0.9) report('wide', button.textContent, button)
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

/**
 * Returns texts with too little contrast to their background: at least 4.5 to 1 is required, or 3 to 1 for
 * large letters and for the frames of fields.
 */
function findFaint(inactive: string): string[] {
  type Colour = readonly [red: number, green: number, blue: number, alpha: number]

  const coloursIn = (style: string): Colour[] =>
    [...style.matchAll(/rgba?\(([^)]+)\)/g)].map(([, parts = '']) => {
      const [red = 0, green = 0, blue = 0, alpha = 1] = parts.split(/[ ,/]+/).map(Number)
      return [red, green, blue, alpha]
    })
  /** Returns the colour that results from drawing the upper colour over the lower one. */
  function mix(upper: Colour, lower: Colour, opacity = upper[3]): Colour {
    const part = (index: 0 | 1 | 2) => upper[index] * opacity + lower[index] * (1 - opacity)
    return [part(0), part(1), part(2), 1]
  }
  function brightness([...parts]: Colour): number {
    const [red = 0, green = 0, blue = 0] = parts.map((part) => {
      const share = part / 255
      return share > 0.04045 ? ((share + 0.055) / 1.055) ** 2.4 : share / 12.92
    })
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue
  }
  function contrast(one: Colour, other: Colour): number {
    const [dark = 0, light = 0] = [brightness(one), brightness(other)].sort((a, b) => a - b)
    return (light + 0.05) / (dark + 0.05)
  }

  function contrastOf(element: Element, ink: Colour): number {
    const around: Element[] = []
    for (let at: Element | null = element; at; at = at.parentElement) around.unshift(at)
    let ground: Colour = [255, 255, 255, 1]
    const seeThrough: { opacity: number; behind: Colour }[] = []
    for (const { backgroundColor, backgroundImage, opacity } of around.map((one) => getComputedStyle(one))) {
      if (opacity !== '1') seeThrough.unshift({ opacity: Number(opacity), behind: ground })
      for (const colour of coloursIn(backgroundColor)) ground = mix(colour, ground)
      // For a gradient, the colour with the least contrast counts.
      const ends = coloursIn(backgroundImage).map((colour) => mix(colour, ground))
      ground = ends.sort((one, other) => contrast(one, ink) - contrast(other, ink))[0] ?? ground
    }
    let letters = mix(ink, ground)
    for (const { opacity, behind } of seeThrough) {
      letters = mix(letters, behind, opacity)
      ground = mix(ground, behind, opacity)
    }
    return contrast(letters, ground)
  }

  const found = new Set<string>()
  function judge(text: string, element: Element, style: CSSStyleDeclaration): void {
    if (!text.trim() || element.closest(inactive)) return
    if (!element.checkVisibility({ visibilityProperty: true })) return
    const [ink] = coloursIn(style.color)
    const size = parseFloat(style.fontSize)
    const isLarge = size >= 24 || (size > 18.6 && Number(style.fontWeight) >= 600)
    const value = ink ? contrastOf(element, ink) : 21
    if (value >= (isLarge ? 3 : 4.5)) return
    const names = [element.parentElement, element].map((one) => `${one?.localName}.${one?.classList[0]}`)
    found.add(`faint in ${names.join(' > ')}: ${text.trim()} (${value.toFixed(1)} to 1)`)
  }

  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const { parentElement: element, textContent } = texts.currentNode
    if (element) judge(textContent ?? '', element, getComputedStyle(element))
  }

  /** Returns the contrast of the frame around a field, or around the field and its icons. */
  function contrastOfFrame(field: Element): number {
    for (let at = field; at.parentElement; at = at.parentElement) {
      const { boxShadow } = getComputedStyle(at)
      const [frame] = coloursIn(boxShadow)
      if (frame && boxShadow.includes('inset')) return contrastOf(at.parentElement, frame)
    }
    return 1
  }
  for (const field of document.querySelectorAll<HTMLInputElement>('input:not([type="file"]), textarea')) {
    const isEmpty = field.value === ''
    judge(field.value || field.placeholder, field, getComputedStyle(field, isEmpty ? '::placeholder' : null))
    if (field.disabled || !field.checkVisibility({ visibilityProperty: true })) continue
    const frame = contrastOfFrame(field)
    if (frame < 3) found.add(`faint frame of ${field.value || field.placeholder} (${frame.toFixed(1)} to 1)`)
  }
  for (const element of document.querySelectorAll('[role="switch"]')) {
    const { backgroundColor, boxShadow } = getComputedStyle(element)
    const colours = coloursIn(backgroundColor + boxShadow)
    const value = Math.max(...colours.map((colour) => contrastOf(element.parentElement ?? element, colour)))
    if (value < 3 && !element.closest(inactive)) found.add(`faint switch (${value.toFixed(1)} to 1)`)
  }
  return [...found]
}

/** Returns controls that are too small for a finger in a glove: 40 pixels in both directions are required. */
function findSmall(inactive: string): string[] {
  const LEAST = 40
  const found = new Set<string>()
  const pages = [...document.querySelectorAll('.van-popup')].filter((popup) => popup.checkVisibility())
  const root = pages.at(-1) ?? document.body

  /**
   * Returns how many pixels from its middle an element can be tapped, in one direction. The tappable area can
   * be larger than the visible one.
   */
  function reach(element: Element, x: number, y: number, across: number, down: number): number {
    let way = 0
    while (way < LEAST) {
      const hit = document.elementFromPoint(x + across * (way + 1), y + down * (way + 1))
      if (!hit || !(element.contains(hit) || hit.closest('label')?.contains(element))) break
      way++
    }
    return way
  }

  for (const element of root.querySelectorAll<HTMLInputElement>('button, a, input, textarea, [role]')) {
    if (!element.checkVisibility({ visibilityProperty: true }) || element.closest(inactive)) continue
    const { width, height } = element.getBoundingClientRect()
    if (width === 0 || (width >= LEAST && height >= LEAST)) continue
    element.scrollIntoView({ block: 'center', inline: 'nearest' })
    const box = element.getBoundingClientRect()
    const [x, y] = [box.left + box.width / 2, box.top + box.height / 2]
    const wide = reach(element, x, y, -1, 0) + reach(element, x, y, 1, 0)
    const high = reach(element, x, y, 0, -1) + reach(element, x, y, 0, 1)
    // The middle pixel belongs to neither direction. A size of 0 means that something
    // else covers the element.
    if (wide + high === 0 || Math.min(wide, high) >= LEAST - 1) continue
    const name = element.ariaLabel || element.textContent.trim() || element.value
    found.add(`small in ${element.localName}.${element.classList[0]}: ${name} (${wide + 1} × ${high + 1})`)
  }
  return [...found]
}

/** Checks the current page on phones of three widths and in the three text sizes. */
export async function unreadable(page: Page): Promise<string[]> {
  const found: Record<string, string[]> = {}
  const meant = Object.keys(meantToBeCut).join()
  for (const width of [320, 375, 414]) {
    await page.setViewportSize({ width, height: 667 })
    for (const size of ['normal', 'big', 'large']) {
      const faults = await page.evaluate(findUnreadable, { size, meant })
      // Contrast and size are checked once, in the worst case: small text on a narrow screen.
      if (width === 320 && size === 'normal') {
        faults.push(
          ...(await page.evaluate(findFaint, inactive)),
          ...(await page.evaluate(findSmall, inactive)),
        )
      }
      for (const fault of faults) found[fault] = [...(found[fault] ?? []), `${width} ${size}`]
    }
  }
  return Object.entries(found).map(([fault, sizes]) => `${fault} (${sizes.join(', ')})`)
}

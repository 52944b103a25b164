/** Milliseconds within which a wet finger taps twice. Whoever means a second tap takes longer. */
const TWICE = 450
/** Within which nobody sees what has come under the finger, and taps it. */
const SEEING = 250
/** A question has to be read, too. */
const READING = 900
/** Touches that are less apart, in pixels, are meant for one place. */
const NEAR = 24
/** Milliseconds from one look at the touched place to the next. */
const PAUSE = 50
/** How long they go on. What comes later has been seen by the next tap. */
const WATCHED = 3000

interface Place {
  x: number
  y: number
}

/** What a user sees at a place. */
interface Sight {
  thing: Element | null
  /** What it says: a box that has been ticked, and a button that says something else, are no longer the same. */
  text: string
}

const nowhere: Place = { x: -NEAR, y: -NEAR }
const controls = 'button, [role="button"], [role="checkbox"], [role="radio"], [role="switch"], [role="tab"]'
const states = ['aria-label', 'aria-checked', 'aria-expanded', 'aria-pressed']
/** Many are ticked wherever they are tapped. */
const rows = 'label, article, .van-cell, .ticked-cell, .picker-row'

function placeOf({ changedTouches }: TouchEvent): Place {
  const finger = changedTouches[0]
  return finger ? { x: finger.clientX, y: finger.clientY } : nowhere
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < NEAR

/** When the finger came down: a busy page learns of it later. */
const timeOf = ({ timeStamp }: Event) => Date.now() - (performance.now() - timeStamp)

/** Back leads back, from whatever page: those who know the way needn't see which one has come. */
const leadsBack = (thing: Element | null) => thing?.getAttribute('aria-label') === '返回'
const questionAround = (thing: Element | null) => thing?.closest('.question')

function sightAt({ x, y }: Place): Sight {
  const spot = document.elementFromPoint(x, y)
  // Whole buttons: what is drawn in them may change with each tap.
  const control = spot?.closest(controls)
  const thing = control ?? spot
  const words = control || spot?.childElementCount === 0 ? thing?.textContent : ''
  const marks = states.map((state) => control?.getAttribute(state))
  const box = spot?.closest(rows)?.querySelector('[role="checkbox"]')
  const text = [questionAround(thing)?.className, words, ...marks, box?.getAttribute('aria-checked')].join()
  return { thing, text }
}

/**
 * While the app waits for the server, only the page itself can be tapped. What slides or fades away has been dealt with:
 * nothing that is done to it would last.
 */
function takesNoTap({ x, y }: Place): boolean {
  const spot = document.elementFromPoint(x, y)
  const isBlocked = spot === document.body && spot.classList.contains('van-toast--unclickable')
  return isBlocked || Boolean(spot?.closest('[class*="-leave-active"]'))
}

function stop(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/**
 * A wet finger often taps twice, and the first tap may bring a keypad, a page or a question, or move the lines. The
 * second one then counts for nothing: nobody can mean what has just come to that place. Taps elsewhere count at once.
 */
export function refuseBlindTaps(): void {
  /** Where the last tap was, as long as it is watched. */
  let place = nowhere
  let sight: Sight = { thing: null, text: '' }
  /** Something else has come there since a tap counted. */
  let isNew = false
  let cameAt = 0
  let touchedAt = 0
  let countedAt = 0
  let watchedUntil = 0
  let timer: ReturnType<typeof setInterval> | undefined
  /** The finger came down where nothing takes a tap for now. */
  let isIdle = false
  /** The page has moved on under a finger that was lifted already. */
  let isMissed = false

  function forget(): void {
    clearInterval(timer)
    place = nowhere
  }

  function look(): void {
    if (takesNoTap(place)) return
    const there = sightAt(place)
    if (there.thing === sight.thing && there.text === sight.text) return
    sight = there
    isNew = true
    cameAt = Date.now()
  }

  function watch(): void {
    look()
    // The answer that the tap has asked for may take long.
    if (takesNoTap(place)) watchedUntil = Date.now() + WATCHED
    else if (Date.now() > watchedUntil) forget()
  }

  function isBlind(): boolean {
    if (!isNew) return false
    if (touchedAt - countedAt < TWICE) return true
    return !leadsBack(sight.thing) && touchedAt - cameAt < (questionAround(sight.thing) ? READING : SEEING)
  }

  function touch(event: TouchEvent): void {
    const touched = placeOf(event)
    isMissed = false
    isIdle = takesNoTap(touched)
    // What comes next comes under the finger that has asked for it.
    if (isIdle) return
    if (isNear(touched, place)) look()
    else isNew = false
    touchedAt = timeOf(event)
    place = touched
    sight = sightAt(place)
    watchedUntil = Date.now() + WATCHED
    clearInterval(timer)
    timer = setInterval(watch, PAUSE)
  }

  function lift(event: TouchEvent): void {
    // The click may come later than what is waited for, and would meet that.
    if (isIdle) return event.preventDefault()
    // Whoever swipes or scrolls sees what comes.
    if (!event.cancelable || !isNear(placeOf(event), place)) return forget()
    look()
    // Neither a click nor the focus follows.
    if (isBlind()) return event.preventDefault()
    isNew = false
    countedAt = touchedAt
  }

  /** The click comes a little later than the finger is lifted, and meets what is there by then. */
  function meet(event: MouseEvent): void {
    if (place !== nowhere) look()
    isMissed = place !== nowhere && isNew
    if (isMissed) stop(event)
  }

  function click(event: MouseEvent): void {
    if (isMissed) stop(event)
    isMissed = false
  }

  document.addEventListener('touchstart', touch, { capture: true, passive: true })
  document.addEventListener('touchend', lift, { capture: true })
  document.addEventListener('touchcancel', forget, { capture: true })
  document.addEventListener('mousedown', meet, { capture: true })
  document.addEventListener('click', click, { capture: true })
  // The hand has been at a mouse meanwhile.
  document.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' && forget(), true)
}

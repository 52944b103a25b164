/** Milliseconds between the two taps of an accidental double tap, at most. */
const TWICE = 450
/** Milliseconds that a user needs to notice new content under the finger. */
const SEEING = 250
/** Milliseconds that a user needs to read a question. */
const READING = 900
/** Two touches closer than this, in pixels, count as the same place. */
const NEAR = 24
/** Milliseconds between two checks of the watched place. */
const PAUSE = 50
/** Milliseconds for which a place is watched after a tap. Users see later changes before they tap again. */
const WATCHED = 3000

interface Place {
  x: number
  y: number
}

/** The element that a user sees at a place. */
interface Sight {
  thing: Element | null
  /** Text and state of the element: a button with a new text or a newly ticked box counts as changed. */
  text: string
}

/** The place of the last tap, and the content there. */
interface Watched {
  place: Place
  sight: Sight
  /** When the content last changed; undefined if it hasn't changed since the last accepted tap. */
  changedAt?: number
  until: number
}

const controls = 'button, [role="button"], [role="checkbox"], [role="radio"], [role="switch"], [role="tab"]'
const states = ['aria-label', 'aria-checked', 'aria-expanded', 'aria-pressed']
/** Rows that can be ticked by a tap anywhere on them. */
const rows = 'label, article, .van-cell, .ticked-cell, .picker-row'

function placeOf({ changedTouches }: TouchEvent): Place {
  const finger = changedTouches[0]
  return { x: finger?.clientX ?? -NEAR, y: finger?.clientY ?? -NEAR }
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < NEAR

/** When the finger came down. The event's own timestamp counts, because a busy page handles events late. */
const timeOf = ({ timeStamp }: Event) => Date.now() - (performance.now() - timeStamp)

const leadsBack = (thing: Element | null) => thing?.getAttribute('aria-label') === '返回'
const questionAround = (thing: Element | null) => thing?.closest('.question')

function sightAt({ x, y }: Place): Sight {
  const spot = document.elementFromPoint(x, y)
  // Buttons are compared as a whole: the elements inside may be redrawn with each tap.
  const control = spot?.closest(controls)
  const thing = control ?? spot
  const words = control || spot?.childElementCount === 0 ? thing?.textContent : ''
  const marks = states.map((state) => control?.getAttribute(state))
  const box = spot?.closest(rows)?.querySelector('[role="checkbox"]')
  const text = [questionAround(thing)?.className, words, ...marks, box?.getAttribute('aria-checked')].join()
  return { thing, text }
}

/**
 * Whether a tap here would have no effect: the app is waiting for the server, or the element
 * is sliding or fading away.
 */
function takesNoTap({ x, y }: Place): boolean {
  const spot = document.elementFromPoint(x, y)
  const isBlocked = spot === document.body && spot.classList.contains('van-toast--unclickable')
  return isBlocked || Boolean(spot?.closest('[class*="-leave-active"]'))
}

/** Updates the content of the watched place, and the time if it has changed. */
function lookAgain(watched: Watched): void {
  if (takesNoTap(watched.place)) return
  const sight = sightAt(watched.place)
  if (sight.thing === watched.sight.thing && sight.text === watched.sight.text) return
  watched.sight = sight
  watched.changedAt = Date.now()
}

/**
 * Whether the user tapped something that he can't have seen yet. `countedAt` is the time
 * of the last accepted tap.
 */
function isBlind({ sight: { thing }, changedAt }: Watched, touchedAt: number, countedAt: number): boolean {
  if (changedAt === undefined) return false
  if (touchedAt - countedAt < TWICE) return true
  // The back button is in the same place on every page, so users tap it without looking.
  if (leadsBack(thing)) return false
  return touchedAt - changedAt < (questionAround(thing) ? READING : SEEING)
}

function stop(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/**
 * Ignores taps on content that the user hasn't seen yet. Wet fingers often tap twice, and the first tap can
 * open a keypad, a page or a question, or move the lines; the second tap must not hit the new content. Taps
 * in other places work at once.
 *
 * A tap is a series of events: touchstart, touchend, mousedown (added by the browser) and click. The page can
 * change between any two of them.
 */
export function refuseBlindTaps(): void {
  let watched: Watched | undefined
  let timer: ReturnType<typeof setInterval> | undefined
  const tap = { touchedAt: 0, countedAt: 0, beganIdle: false, isMissed: false }

  function endWatch(): void {
    clearInterval(timer)
    watched = undefined
  }

  function watch(place: Place, changedAt?: number): void {
    endWatch()
    const current = (watched = { place, sight: sightAt(place), changedAt, until: Date.now() + WATCHED })
    timer = setInterval(() => {
      lookAgain(current)
      // The response to the tap may take long, so the watch goes on.
      if (takesNoTap(place)) current.until = Date.now() + WATCHED
      else if (Date.now() > current.until) endWatch()
    }, PAUSE)
  }

  function touch(event: TouchEvent): void {
    const place = placeOf(event)
    tap.isMissed = false
    tap.beganIdle = takesNoTap(place)
    // Keeps watching the previous tap's place, since the response to that tap is still pending.
    if (tap.beganIdle) return
    tap.touchedAt = timeOf(event)
    const before = watched && isNear(place, watched.place) ? watched : undefined
    if (before) lookAgain(before)
    watch(place, before?.changedAt)
  }

  function lift(event: TouchEvent): void {
    // The click would follow later and could hit content that has arrived meanwhile.
    if (tap.beganIdle) return event.preventDefault()
    // Users who swipe or scroll are looking at the screen.
    if (!watched || !event.cancelable || !isNear(placeOf(event), watched.place)) return endWatch()
    lookAgain(watched)
    // Prevents both the click and the focus.
    if (isBlind(watched, tap.touchedAt, tap.countedAt)) return event.preventDefault()
    watched.changedAt = undefined
    tap.countedAt = tap.touchedAt
  }

  function press(event: MouseEvent): void {
    if (watched) lookAgain(watched)
    tap.isMissed = watched?.changedAt !== undefined
    if (tap.isMissed) stop(event)
  }

  function click(event: MouseEvent): void {
    if (tap.isMissed) stop(event)
    tap.isMissed = false
  }

  document.addEventListener('touchstart', touch, { capture: true, passive: true })
  document.addEventListener('touchend', lift, { capture: true })
  document.addEventListener('touchcancel', endWatch, { capture: true })
  document.addEventListener('mousedown', press, { capture: true })
  document.addEventListener('click', click, { capture: true })
  // Double taps only happen with fingers.
  document.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' && endWatch(), true)
}

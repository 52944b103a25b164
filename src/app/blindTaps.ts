/** Milliseconds between the two taps of a wet finger, at most. A second tap that is meant takes longer. */
const TWICE = 450
/** Milliseconds that a user needs to see what has come under his finger. */
const SEEING = 250
/** Milliseconds that he needs to read a question. */
const READING = 900
/** Touches that are less apart, in pixels, are meant for one place. */
const NEAR = 24
/** Milliseconds between two looks at the place of the last tap. */
const PAUSE = 50
/** Milliseconds for which that place is watched. What comes later is seen before the next tap. */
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

/** The place of the last tap. */
interface Watched {
  place: Place
  sight: Sight
  /** When something else came there; missing while the place shows what a tap has counted for. */
  changedAt?: number
  until: number
}

const controls = 'button, [role="button"], [role="checkbox"], [role="radio"], [role="switch"], [role="tab"]'
const states = ['aria-label', 'aria-checked', 'aria-expanded', 'aria-pressed']
/** Rows that can be ticked wherever they are tapped. */
const rows = 'label, article, .van-cell, .ticked-cell, .picker-row'

function placeOf({ changedTouches }: TouchEvent): Place {
  const finger = changedTouches[0]
  return { x: finger?.clientX ?? -NEAR, y: finger?.clientY ?? -NEAR }
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < NEAR

/** When the finger came down: a busy page learns of it later. */
const timeOf = ({ timeStamp }: Event) => Date.now() - (performance.now() - timeStamp)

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

/** Notes when something else has come to the watched place. */
function lookAgain(watched: Watched): void {
  if (takesNoTap(watched.place)) return
  const sight = sightAt(watched.place)
  if (sight.thing === watched.sight.thing && sight.text === watched.sight.text) return
  watched.sight = sight
  watched.changedAt = Date.now()
}

/** Tells whether a tap met something that the user can't have meant. `countedAt` is the time of the last tap that counted. */
function isBlind({ sight: { thing }, changedAt }: Watched, touchedAt: number, countedAt: number): boolean {
  if (changedAt === undefined) return false
  if (touchedAt - countedAt < TWICE) return true
  // The way back is the same on every page: it can be tapped without a look.
  if (leadsBack(thing)) return false
  return touchedAt - changedAt < (questionAround(thing) ? READING : SEEING)
}

function stop(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/**
 * Refuses taps on what the user hasn't seen. A wet finger often taps twice, and the first tap may bring a keypad, a page
 * or a question, or move the lines: the second one then counts for nothing. Taps elsewhere count at once.
 *
 * A tap is a touch, its lifting, a press of the mouse that the browser adds, and the click. The page may change between
 * any two of them.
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
      // The answer that the tap has asked for may take long.
      if (takesNoTap(place)) current.until = Date.now() + WATCHED
      else if (Date.now() > current.until) endWatch()
    }, PAUSE)
  }

  function touch(event: TouchEvent): void {
    const place = placeOf(event)
    tap.isMissed = false
    tap.beganIdle = takesNoTap(place)
    // The place of the tap before stays watched: what that has asked for is still to come.
    if (tap.beganIdle) return
    tap.touchedAt = timeOf(event)
    const before = watched && isNear(place, watched.place) ? watched : undefined
    if (before) lookAgain(before)
    watch(place, before?.changedAt)
  }

  function lift(event: TouchEvent): void {
    // The click would come later, and might meet what the app has waited for.
    if (tap.beganIdle) return event.preventDefault()
    // A finger that swipes or scrolls sees what comes.
    if (!watched || !event.cancelable || !isNear(placeOf(event), watched.place)) return endWatch()
    lookAgain(watched)
    // Neither a click nor the focus follows.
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
  // A mouse has no double taps.
  document.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' && endWatch(), true)
}

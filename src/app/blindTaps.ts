/** Milliseconds within which nobody sees what has come under the finger, and taps it. */
const SEEING = 450
/** A question has to be read, too. */
const READING = 900
/** Touches that are less apart, in pixels, are meant for one place. */
const NEAR = 24
/** Milliseconds from one look at the touched place to the next. */
const PAUSE = 100
/** How long they go on: a slow server may still be answering. */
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
const states = ['aria-label', 'aria-checked', 'aria-expanded', 'aria-pressed']

function placeOf({ changedTouches }: TouchEvent): Place {
  const finger = changedTouches[0]
  return finger ? { x: finger.clientX, y: finger.clientY } : nowhere
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < NEAR

/** Back leads back, from whatever page: those who know the way needn't see which one has come. */
const leadsBack = (thing: Element | null) => thing?.getAttribute('aria-label') === '返回'
const questionAround = (thing: Element | null) => thing?.closest('.question')

function sightAt({ x, y }: Place): Sight {
  const spot = document.elementFromPoint(x, y)
  // Whole buttons: what is drawn in them may change with each tap.
  const control = spot?.closest('button, [role]:not([role="dialog"])')
  const thing = control ?? spot
  const words = control || spot?.childElementCount === 0 ? thing?.textContent : ''
  const marks = states.map((state) => control?.getAttribute(state))
  return { thing, text: [questionAround(thing)?.className, words, ...marks].join() }
}

/** While the app waits for the server, only the page itself can be tapped. */
const isBlocked = ({ x, y }: Place) =>
  document.body.classList.contains('van-toast--unclickable') &&
  document.elementFromPoint(x, y) === document.body

/**
 * A wet finger often taps twice, and the first tap may bring a keypad, a page or a question, or move the lines. The
 * second one then counts for nothing: nobody can mean what has just come to that place. Taps elsewhere count at once.
 */
export function refuseBlindTaps(): void {
  let place = nowhere
  let sight: Sight = { thing: null, text: '' }
  let cameAt = -Infinity
  let touchedAt = -Infinity
  let touchedBefore = -Infinity
  let timer: ReturnType<typeof setInterval> | undefined

  const forget = () => (place = nowhere)

  function look(): void {
    if (Date.now() - touchedAt > WATCHED) clearInterval(timer)
    if (isBlocked(place)) return
    const there = sightAt(place)
    if (there.thing === sight.thing && there.text === sight.text) return
    sight = there
    cameAt = Date.now()
  }

  function isBlind(): boolean {
    // The click may come when the answer has, and would meet what that brings.
    if (isBlocked(place)) return true
    const since = leadsBack(sight.thing) ? touchedBefore : cameAt
    return touchedAt - since < (questionAround(sight.thing) ? READING : SEEING)
  }

  function touch(event: TouchEvent): void {
    const touched = placeOf(event)
    const isAgain = isNear(touched, place)
    if (isAgain) look()
    else cameAt = -Infinity
    touchedBefore = isAgain ? touchedAt : -Infinity
    touchedAt = Date.now()
    place = touched
    sight = sightAt(place)
    clearInterval(timer)
    timer = setInterval(look, PAUSE)
  }

  function lift(event: TouchEvent): void {
    look()
    // Whoever swipes or scrolls sees what comes.
    if (!isNear(placeOf(event), place)) forget()
    // Neither a click nor the focus follows.
    else if (event.cancelable && isBlind()) event.preventDefault()
  }

  document.addEventListener('touchstart', touch, { capture: true, passive: true })
  document.addEventListener('touchend', lift, { capture: true })
  document.addEventListener('touchcancel', forget, { capture: true })
  // The hand has been at a mouse meanwhile.
  document.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' && forget(), true)
}

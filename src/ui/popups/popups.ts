import {
  effectScope,
  markRaw,
  shallowReactive,
  type Component,
  type EffectScope,
  type PublicProps,
} from 'vue'
import { currentScreen, isCalled, onScreenLeft, router } from '@/core/router'
import { Stopped, isAsking, showConfirm } from '@/ui/messages'

/** A page covers the screen, a panel most of it; a box stands over its middle. */
type Shape = 'page' | 'panel' | 'box'

export interface OpenPopup {
  key: number
  page: Component
  props: object
  shown: boolean
  shape: Shape
  asks: () => boolean
  /** What the way back does, by the arrow and by the back key, where it does more than closing the page. */
  goBack?: () => unknown
  take?: (answer: unknown) => unknown
  answer: (value: unknown) => void
  decline: () => void
}

export interface PopupOptions<Answer, Taken = Answer> {
  shape?: Shape
  /** There is work that would take a while to do again: going back asks first. */
  asks?: () => boolean
  /** Runs before the page closes, and gives the result. When it fails, the page stays, with all that was done on it. */
  take?(answer: Answer): Taken | Promise<Taken>
}

/** What `PopupHost` draws, the latest on top. */
export const openPopups = shallowReactive<OpenPopup[]>([])

let count = 0

type AnswerOf<Props> = Props extends { onAnswer?: (answer: infer Answer) => unknown } ? Answer : never
type Given<Props> = Omit<Props, 'onAnswer' | 'onClose' | 'onGiveUp' | keyof PublicProps>

/**
 * Shows a page over the current one and resolves with what the page hands back in its
 * event "answer". When the page asks to "close", or the user goes back, the call fails with `Stopped`; before that
 * he is asked where it holds work (`asks`, `useWork`). A page that says "give-up" closes without the question.
 *
 *   bill.lines = await openPopup(LineSearch, { lines: deepCopy(bill.lines) })
 */
export function openPopup<Props, Taken = AnswerOf<Props>>(
  page: new (...args: never[]) => { $props: Props },
  props: Given<Props>,
  { shape = 'page', asks = () => false, take }: PopupOptions<AnswerOf<Props>, Taken> = {},
): Promise<Taken> {
  return new Promise((resolve, reject) => {
    openPopups.push(
      shallowReactive({
        key: ++count,
        page: markRaw(page) as unknown as Component,
        props: props as object,
        shown: true,
        shape,
        asks,
        take: take as OpenPopup['take'],
        answer: resolve as (value: unknown) => void,
        decline: () => reject(new Stopped()),
      }),
    )
  })
}

const scopes = new Set<EffectScope>()

/**
 * For a popup whose state is set up before its page: what that watches ends with the popup, whether that is answered,
 * declined, or goes with its screen.
 */
export async function untilOver<Answer>(open: () => Promise<Answer>): Promise<Answer> {
  const scope = effectScope(true)
  scopes.add(scope)
  try {
    return await (scope.run(open) as Promise<Answer>)
  } finally {
    scope.stop()
    scopes.delete(scope)
  }
}

/** Declines, unless it has been answered. */
export function closePopup(popup: OpenPopup): void {
  popup.shown = false
  popup.decline()
}

export function forgetPopup(popup: OpenPopup): void {
  const index = openPopups.indexOf(popup)
  if (index >= 0) openPopups.splice(index, 1)
}

/** Asked where nobody knows whether there is something to lose. */
export const closeQuestion = '若已修改,请先保存单据<br/>是否关闭页面?'

const onTop = () => openPopups.filter(({ shown }) => shown).pop()

export const isOnTop = (popup: OpenPopup): boolean => onTop() === popup

export const closePopups = (): void => openPopups.forEach(closePopup)

// A notification leads away from the popups of every screen.
router.beforeEach(async (to) => {
  if (!isCalled(to) || !openPopups.some(({ shown, asks }) => shown && asks())) return true
  try {
    await showConfirm({ message: closeQuestion })
  } catch {
    return false
  }
  closePopups()
  return true
})

/** Waits for what a popup needs to open; declines for a user who has left the page meanwhile, or is about to. */
export async function whileOnTop<Answer>(work: Promise<Answer>): Promise<Answer> {
  const top = () => onTop() ?? currentScreen()
  const before = top()
  const answer = await work
  if (top() !== before || isAsking()) throw new Stopped()
  return answer
}

// A popup belongs to the screen that opened it, and never answers once that is gone.
onScreenLeft(() => {
  openPopups.length = 0
  for (const scope of scopes) scope.stop()
  scopes.clear()
})

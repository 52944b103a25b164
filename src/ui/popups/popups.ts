import {
  effectScope,
  markRaw,
  shallowReactive,
  type Component,
  type EffectScope,
  type PublicProps,
} from 'vue'
import { currentScreen, isFromNotification, onScreenLeft, router } from '@/core/router'
import { Stopped, isAsking, showConfirm } from '@/ui/messages'

/** "page" covers the screen, "panel" most of it; "box" is a window in the middle. */
type Shape = 'page' | 'panel' | 'box'

export interface OpenPopup {
  key: number
  page: Component
  props: object
  shown: boolean
  shape: Shape
  asks: () => boolean
  /** Replaces what the back arrow and the back key do: by default they close the page. */
  goBack?: () => unknown
  take?: (answer: unknown) => unknown
  answer: (value: unknown) => void
  decline: () => void
}

export interface PopupOptions<Answer, Taken = Answer> {
  shape?: Shape
  /** Whether going back would lose work, so that it asks first. */
  asks?: () => boolean
  /**
   * Turns the answer into the result before the page closes. If it fails, the page stays open, with the user's
   * work on it.
   */
  take?(answer: Answer): Taken | Promise<Taken>
}

/** The popups that `PopupHost` draws, the topmost one last. */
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

/** Opens a popup whose state is set up before its page. The watchers of that state end with the popup. */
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

/** Closes a popup. Unless it was answered, its call fails with `Stopped`. */
export function closePopup(popup: OpenPopup): void {
  popup.shown = false
  popup.decline()
}

export function forgetPopup(popup: OpenPopup): void {
  const index = openPopups.indexOf(popup)
  if (index >= 0) openPopups.splice(index, 1)
}

/** The question before a page closes that may hold unsaved changes. */
export const closeQuestion = '若已修改,请先保存单据<br/>是否关闭页面?'

const onTop = () => openPopups.filter(({ shown }) => shown).pop()

export const isOnTop = (popup: OpenPopup): boolean => onTop() === popup

export const closePopups = (): void => openPopups.forEach(closePopup)

// A tap on a notification leaves the screen with all of its popups.
router.beforeEach(async (to) => {
  if (!isFromNotification(to) || !openPopups.some(({ shown, asks }) => shown && asks())) return true
  try {
    await showConfirm({ message: closeQuestion })
  } catch {
    return false
  }
  closePopups()
  return true
})

/**
 * Waits for data that a popup needs to open. Ends the action if the user has left the page meanwhile, or is
 * being asked whether to leave.
 */
export async function whileOnTop<Answer>(work: Promise<Answer>): Promise<Answer> {
  const top = () => onTop() ?? currentScreen()
  const before = top()
  const answer = await work
  if (top() !== before || isAsking()) throw new Stopped()
  return answer
}

// Popups close with the screen that opened them, and their calls never end.
onScreenLeft(() => {
  openPopups.length = 0
  for (const scope of scopes) scope.stop()
  scopes.clear()
})

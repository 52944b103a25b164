import { closeToast, showToast, type ToastOptions } from 'vant'
import 'vant/es/toast/style/index.mjs'
import { never } from '@/core/pure/never'
import { hasRun } from './duration'
import './toast.css'

export interface QyToastOptions extends Omit<ToastOptions, 'overlay'> {
  message?: string
  /** A mask under the toast. */
  mask?: boolean
}
type Message = string | QyToastOptions

const isMessage = (value: unknown): value is Message =>
  typeof value === 'string' || (typeof value === 'object' && value !== null)

const asOptions = (message?: Message): QyToastOptions =>
  typeof message === 'string' ? { message } : isMessage(message) ? message : {}

let loadingWasShown = false
let loadingIsShown = false
let lastToast = Promise.resolve()
/** What the screen is covered for, with what the indicator says. */
const covers = new Map<object, Message | undefined>()

function show({ mask, ...options }: QyToastOptions & { duration: number }): Promise<void> {
  loadingIsShown = false
  showToast({
    overlayClass: 'toast-mask',
    ...options,
    overlay: mask === true,
    forbidClick: options.forbidClick || covers.size > 0,
  })
  const toast = (lastToast = hasRun(options.duration))
  void toast.then(() => {
    // What the screen was covered for may take longer: nobody must be able to do it again.
    if (toast === lastToast && !loadingIsShown && covers.size) $qyLoading([...covers.values()].pop())
  })
  return toast
}

const blocking = { mask: true, forbidClick: true, message: '' }

export const $qyToast = Object.assign(
  (message?: Message): Promise<void> =>
    isMessage(message) ? show({ duration: 1500, ...asOptions(message) }) : never(),
  {
    success: (message?: Message) =>
      show({ ...blocking, duration: 1000, ...asOptions(message), type: 'success' }),
    fail: (message?: Message) => show({ ...blocking, duration: 1500, ...asOptions(message), type: 'fail' }),
    top: (message?: Message) => show({ message: '', duration: 1500, position: 'top', ...asOptions(message) }),
    bottom: (message?: Message) =>
      show({ message: '', duration: 1500, position: 'bottom', ...asOptions(message) }),
    /** For what begins by itself: its loading indicator would take the place of a toast that is being read. */
    isOver: () => lastToast,
    /** The loading indicator stays: the server still works. */
    close: () => void (loadingIsShown || closeToast()),
  },
)

/** A modal loading toast that stays until it is closed or another toast takes its place. */
export const $qyLoading = Object.assign(
  (message?: Message): void => {
    loadingWasShown = true
    loadingIsShown = true
    const { mask: _mask, ...options } = asOptions(message)
    showToast({
      message: '加载中...',
      type: 'loading',
      forbidClick: true,
      className: 'waiting',
      overlayClass: 'toast-mask waiting',
      ...options,
      duration: 0,
      overlay: true,
    })
  },
  {
    close(): void {
      loadingIsShown = false
      if (loadingWasShown) closeToast()
    },
    /** False once another toast has taken its place. */
    isShown: () => loadingIsShown,
  },
)

/** Takes no taps until the function is called that it gives. A message that comes meanwhile is shown for its time. */
export function coverScreen(message?: Message): () => void {
  const cover = {}
  covers.set(cover, message)
  $qyLoading(message)
  return () => {
    covers.delete(cover)
    if (!covers.size && loadingIsShown) $qyLoading.close()
  }
}

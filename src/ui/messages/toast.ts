import { closeToast, showToast, type ToastOptions } from 'vant'
import 'vant/es/toast/style/index.mjs'
import { never } from '@/core/pure/never'
import { untilHidden } from './duration'
import './toast.css'

export interface QyToastOptions extends Omit<ToastOptions, 'overlay'> {
  message?: string
  /** Covers the screen below the toast. */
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
/** The running calls of `coverScreen`, with the messages of their loading indicators. */
const covers = new Map<object, Message | undefined>()

function show({ mask, ...options }: QyToastOptions & { duration: number }): Promise<void> {
  loadingIsShown = false
  showToast({
    overlayClass: 'toast-mask',
    ...options,
    overlay: mask === true,
    forbidClick: options.forbidClick || covers.size > 0,
  })
  const toast = (lastToast = untilHidden(options.duration))
  void toast.then(() => {
    // The covering action may still be running: the loading indicator returns, so that nobody starts it again.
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
    /** Resolves after the last toast. Automatic requests wait for it: their loading indicator would replace the toast. */
    isOver: () => lastToast,
    /** Closes a toast, but never the loading indicator. */
    close: () => void (loadingIsShown || closeToast()),
  },
)

/** Shows the loading indicator, which blocks the screen until it is closed or another toast replaces it. */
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
    /** Returns false after another toast has replaced the indicator. */
    isShown: () => loadingIsShown,
  },
)

/** Blocks taps until the returned function is called. Toasts are still shown meanwhile, each for its time. */
export function coverScreen(message?: Message): () => void {
  const cover = {}
  covers.set(cover, message)
  $qyLoading(message)
  return () => {
    covers.delete(cover)
    if (!covers.size && loadingIsShown) $qyLoading.close()
  }
}

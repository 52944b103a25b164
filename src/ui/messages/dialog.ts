import { closeDialog, showDialog, type DialogOptions } from 'vant'
import 'vant/es/dialog/style/index.mjs'
import { pushHistoryArr, removePopup, type PopupEntry } from '@/core/state/popupStack'
import './dialog.css'
import { Stopped } from './stop'

export interface MessageOptions extends Pick<
  DialogOptions,
  'confirmButtonText' | 'cancelButtonText' | 'showConfirmButton' | 'messageAlign'
> {
  title?: string
  message: string
  /** Keeps its place: dialogs that come while it is open are not shown. */
  keepsPlace?: boolean
}

let count = 0
let open: { entry: PopupEntry; keepsPlace: boolean; giveWay: (toQuestion: boolean) => void } | undefined

/**
 * One dialog shows at a time, and a later one takes the place of an open one. What isn't seen any more counts as put
 * away, so that nothing waits for it; only an alert that gives way to another one stops what waits for it. The texts hold
 * server messages and typed names, so HTML stays off; only the system's own `<br/>`, which some texts write `</br>`,
 * becomes a line break.
 */
function show({ keepsPlace = false, ...options }: MessageOptions, question: boolean): Promise<void> {
  if (open?.keepsPlace) return Promise.reject(new Stopped(true))
  open?.giveWay(question)

  return new Promise((resolve, reject) => {
    const settle = (confirmed: boolean, byBackKey = false) => {
      removePopup(entry)
      if (open?.entry === entry) open = undefined
      if (confirmed) resolve()
      else reject(new Stopped(byBackKey))
    }
    const entry: PopupEntry = {
      outlivesScreen: true,
      // The back key closes an alert and declines a question.
      close() {
        closeDialog()
        settle(!question, true)
      },
    }
    const giveWay = (toQuestion: boolean) => settle(!question && toQuestion, true)
    open = { entry, keepsPlace, giveWay }
    pushHistoryArr(entry)
    showDialog({
      // Each has a class of its own: one that takes the place of another is drawn with the same elements.
      className: `question question-${++count}`,
      title: '提示',
      showCancelButton: question,
      closeOnPopstate: false,
      ...options,
      message: options.message.replace(/<\/?br\s*\/?>/g, '\n'),
    }).then(
      () => settle(true),
      () => settle(false),
    )
  })
}

/** A question or an alert waits for the user. */
export const isAsking = (): boolean => open !== undefined

/** Resolves when the user has closed the alert. */
export function showAlert(options: MessageOptions): Promise<void> {
  const closed = show(options, false)
  // Nobody has to wait for it.
  closed.catch(() => {})
  return closed
}

/** Resolves on "confirm", fails with `Stopped` on "cancel". */
export const showConfirm = (options: MessageOptions): Promise<void> => show(options, true)

/** An alert without a way out: it stays over every screen, and each tap on its button runs `onTap`. */
export function showForGood(message: string, onTap: () => void): void {
  if (open?.keepsPlace) return
  open?.giveWay(false)
  open = { entry: { close() {} }, keepsPlace: true, giveWay() {} }
  const beforeClose = () => {
    onTap()
    return false
  }
  void showDialog({ message, closeOnPopstate: false, beforeClose })
}

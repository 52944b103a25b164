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
  /** Whether the dialog stays open when another one is to be shown. The other one is then dropped. */
  keepsPlace?: boolean
}

let count = 0
let open: { entry: PopupEntry; keepsPlace: boolean; giveWay: (toQuestion: boolean) => void } | undefined

/**
 * Shows one dialog at a time: a new one replaces the open one, and ends it for its caller. A replaced question fails
 * with `Stopped`. A replaced alert resolves if a question follows, and fails with `Stopped` if another alert does.
 * HTML is off, because messages contain server texts and typed names. Only `<br/>`, which some texts write as `</br>`,
 * becomes a line break.
 */
function show(
  { keepsPlace = false, ...options }: MessageOptions & Pick<DialogOptions, 'confirmButtonColor'>,
  question: boolean,
): Promise<void> {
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
      // Gives each dialog a class of its own, because a dialog that replaces another one reuses its elements.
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

/** Whether a question or an alert is open. */
export const isAsking = (): boolean => open !== undefined

/** Resolves when the user has closed the alert. */
export function showAlert(options: MessageOptions): Promise<void> {
  const closed = show(options, false)
  // Callers may ignore the promise: a failure must not count as unhandled.
  closed.catch(() => {})
  return closed
}

/** Resolves on "confirm", fails with `Stopped` on "cancel". */
export const showConfirm = (options: MessageOptions): Promise<void> => show(options, true)

/**
 * Asks before something is deleted for good: a stored bill or picture, or a weighing that the scale can't repeat.
 * "确认" is red, so that nobody takes the question for the one before a save. Lines that are removed from an open bill
 * come back if it isn't saved, so the usual question is enough for them.
 */
export const confirmDeletion = (message: string): Promise<void> =>
  show({ message, confirmButtonColor: 'var(--color-danger)' }, true)

/** Shows an alert that can't be closed. It covers every screen, and each tap on its button calls `onTap`. */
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

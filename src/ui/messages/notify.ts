import { showNotify, type NotifyOptions } from 'vant'
import 'vant/es/notify/style/index.mjs'

type Message = string | NotifyOptions

/** Resolves when the notice has run its time. */
function show(background: string | undefined, message: Message): Promise<void> {
  const options = {
    duration: 2000,
    ...(background && { background }),
    ...(typeof message === 'string' ? { message } : message),
  }
  showNotify(options)
  return new Promise((resolve) => setTimeout(resolve, options.duration))
}

export const $qyNotify = Object.assign((message: Message) => show(undefined, message), {
  success: (message: Message) => show('#538FFD', message),
  fail: (message: Message) => show('#FC4E49', message),
})

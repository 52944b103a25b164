import { closeNotify, showNotify, type NotifyOptions } from 'vant'
import 'vant/es/notify/style/index.mjs'
import { untilHidden } from './duration'

type Message = string | NotifyOptions

function show(background: string | undefined, message: Message): Promise<void> {
  const options = {
    duration: 2000,
    ...(background && { background }),
    ...(typeof message === 'string' ? { message } : message),
  }
  showNotify(options)
  return untilHidden(options.duration)
}

export const $qyNotify = Object.assign((message: Message) => show(undefined, message), {
  success: (message: Message) => show('#538FFD', message),
  fail: (message: Message) => show('#FC4E49', message),
  close: closeNotify,
})

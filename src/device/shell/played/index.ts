import type { Shell } from '../types'
import { playedCamera } from './camera'
import { playedRecorder } from './recorder'
import { PlayedScale } from './scale'

/** Controls the simulated devices from the console or a test: `playedDevices.scale.put(2.5)`. */
export interface PlayedDevices {
  scale: Pick<PlayedScale, 'put' | 'send' | 'breakLink'>
  /** The code that the camera reads; empty, as if the user closed the scanner. */
  cameraCode: string
  /** The words that the microphone hears: "生抽酱油 5". */
  voice: string
  /** The printed labels, oldest first. Printing fails while `hasPaper` is false. */
  printer: { labels: Record<string, string>[]; hasPaper: boolean }
  /** Types a code as fast as a handheld's scanner. */
  scanCode(code: string): void
}

declare global {
  interface Window {
    playedDevices: PlayedDevices
  }
}

/** Sends the keys without pauses, which on a busy machine could get as long as those between two codes. */
function scanCode(code: string): void {
  for (const key of [...code, 'Enter']) {
    const target = document.activeElement ?? document.body
    const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    // Unless a handler prevents it, a key's character goes into the focused field. A field can lose the focus
    // and keep the caret, hence the check.
    if (!target.dispatchEvent(press) || !target.matches('input, textarea')) continue
    if (key !== 'Enter') document.execCommand('insertText', false, key)
    // Searches start at this event, which they recognise by its old code.
    else target.dispatchEvent(new KeyboardEvent('keypress', { key, keyCode: 13, bubbles: true }))
  }
}

export function playDevices(): Partial<Shell> {
  const scale = new PlayedScale()
  const printer: PlayedDevices['printer'] = { labels: [], hasPaper: true }
  window.playedDevices = { scale, cameraCode: '', voice: '', printer, scanCode }
  return {
    bluetooth: scale.bluetooth,
    camera: playedCamera,
    barcodeScanner: { scan: async () => window.playedDevices.cameraCode },
    ...playedRecorder(() => window.playedDevices.voice),
    printer: {
      async print(label) {
        if (!printer.hasPaper) throw new Error('no paper')
        printer.labels.push(label)
      },
    },
  }
}

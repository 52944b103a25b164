import type { Shell } from '../types'
import { playedCamera } from './camera'
import { playedRecorder } from './recorder'
import { PlayedScale } from './scale'

/** Moves the devices that a browser lacks, from the console or from a test: `playedDevices.scale.put(2.5)`. */
export interface PlayedDevices {
  scale: Pick<PlayedScale, 'put' | 'send' | 'breakLink'>
  /** What the camera reads from now on; nothing, as if the user closed the scanner. */
  cameraCode: string
  /** What the microphone hears from now on: "生抽酱油 5". */
  voice: string
  /** The labels that were printed, oldest first; it refuses while it has no paper. */
  printer: { labels: Record<string, string>[]; hasPaper: boolean }
  /** Types a code as fast as the scanner of a handheld. */
  scanCode(code: string): void
}

declare global {
  interface Window {
    playedDevices: PlayedDevices
  }
}

/** Without pauses: on a busy machine they would be as long as those between two codes. */
function scanCode(code: string): void {
  for (const key of [...code, 'Enter']) {
    const target = document.activeElement ?? document.body
    const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    // A key that nobody keeps out ends up in the field that has the focus; one that has lost it may still hold the caret.
    const isTyped = target.dispatchEvent(press) && key !== 'Enter'
    if (isTyped && target.matches('input, textarea')) document.execCommand('insertText', false, key)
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

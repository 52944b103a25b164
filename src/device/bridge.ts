import { ble } from './native/ble'
import { barcodeScan, camera } from './native/camera'
import { fileTransfer, getFileFullPath, openInBrowser } from './native/files'
import { appInformation, device, network } from './native/information'
import { media } from './native/media'
import { passwords } from './native/passwords'
import { sunmiprint } from './native/printer'
import { push } from './native/push'
import { debug } from './native/refusal'

/**
 * The one way to the device. Every operation also works where the shell or a facility is missing:
 * it answers a default, tells the user, or only warns on the console, and the screen goes on.
 */
export const $qyNative = {
  ...appInformation,
  ...network,
  ...push,
  barcodeScan,
  ble,
  camera,
  device,
  media,
  passwords,
  getFileFullPath,
  fileTransfer,
  openInBrowser,
  sunmiprint,
  debug,
}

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
 * The app's only access to the device. If the shell or a facility is missing, an operation returns a default,
 * tells the user, or warns on the console, and the screen goes on.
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

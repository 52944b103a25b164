/**
 * What the hybrid-app shell offers. Each facility stands for itself and is absent where the device
 * lacks it; the bridge decides what the user sees then. Operations fail with whatever the platform
 * reports; on some devices they throw at once, or never answer.
 */
export interface Shell {
  app?: AppInformation
  barcodeScanner?: BarcodeScanner
  bluetooth?: Bluetooth
  browser?: SystemBrowser
  camera?: Camera
  device?: DeviceInformation
  files?: Files
  network?: Network
  printer?: Printer
  push?: PushService
  recorder?: Recorder
  secureStore: SecureStore
  uploader?: Uploader
}

export interface AppInformation {
  packageName(): Promise<string>
  /** "a.b.c" */
  versionNumber(): Promise<string>
  name(): Promise<string>
}

export interface BarcodeScannerOptions {
  preferFrontCamera: boolean
  showFlipCameraButton: boolean
  showTorchButton: boolean
  torchOn: boolean
  saveHistory: boolean
  prompt: string
  /** How long the result stays on the screen, in milliseconds. */
  resultDisplayDuration: number
  orientation: 'portrait' | 'landscape'
  disableAnimations: boolean
  disableSuccessBeep: boolean
}

export interface BarcodeScanner {
  /** The code's text; empty when the user closed the scanner. */
  scan(options: BarcodeScannerOptions): Promise<string>
}

export interface BluetoothDevice {
  id: string
  name?: string
}

export interface Characteristic {
  service: string
  characteristic: string
  /** Such as "Notify" and "Write". */
  properties: string[]
}

export interface Peripheral extends BluetoothDevice {
  characteristics: Characteristic[]
}

/** The Bluetooth Low Energy central. An empty list of services means every device. */
export interface Bluetooth {
  /** Fails when Bluetooth is off. */
  isEnabled(): Promise<void>
  startScan(services: string[], onDevice: (device: BluetoothDevice) => void): Promise<void>
  stopScan(): Promise<void>
  /** `onLost` also runs when an established connection breaks later. */
  connect(
    deviceId: string,
    onConnect: (peripheral: Peripheral) => void,
    onLost: (reason: unknown) => void,
  ): void
  disconnect(deviceId: string): Promise<void>
  /** Completes when the notifications have started. */
  startNotification(address: CharacteristicAddress, onBytes: (bytes: ArrayBuffer) => void): Promise<void>
  stopNotification(address: CharacteristicAddress): Promise<void>
  write(address: CharacteristicAddress, bytes: ArrayBuffer): Promise<void>
}

export interface CharacteristicAddress {
  deviceId: string
  serviceId: string
  characteristicId: string
}

export interface SystemBrowser {
  open(address: string, target?: string, options?: string): void
}

export interface PictureOptions {
  source: 'camera' | 'library'
  /** Of the JPEG, 0 to 100. */
  quality: number
  correctOrientation?: boolean
  maxWidth?: number
  maxHeight?: number
}

export interface Camera {
  /** Base64 text of a JPEG; fails with "No Image Selected" when the user took none. */
  getPicture(options: PictureOptions): Promise<string>
}

export interface DeviceInformation {
  platform: string
  uuid: string
  serial: string
}

export interface Files {
  /** The address of the named file in the temporary file system's root or in the external storage's. */
  addressOf(fileName: string, place: 'temporary' | 'external'): Promise<string>
}

export interface Network {
  /** The connection's type; "none" without one. */
  type: string
}

export interface Printer {
  /** Prints a filled label on the handheld's own printer. */
  print(label: Record<string, string>): Promise<void>
}

/** Each call carries a number of its own, by which the push service tells its answers apart. */
export interface PushService {
  start(): void
  /** Empty until the service has registered the device. */
  registrationId(): Promise<string>
  setBadge(count: number): void
  setTags(sequence: number, tags: string[]): Promise<string[]>
  cleanTags(sequence: number): Promise<void>
  setAlias(sequence: number, alias: string): Promise<string>
  deleteAlias(sequence: number): Promise<void>
}

export interface Recording {
  stop(): void
  /** Settles once: when the file is finished, or with the recorder's error. */
  finished: Promise<void>
}

export interface Recorder {
  /** Records into the named file at once. */
  start(fileName: string): Recording
}

/** Keeps secrets across starts, out of reach of the web view's storage. */
export interface SecureStore {
  /** Empty when nothing is kept under the key. */
  read(key: string): Promise<string>
  write(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

export interface Upload {
  fileAddress: string
  postUrl: string
  fileKey: string
  fileName: string
  mimeType: string
  params: Record<string, unknown>
}

export interface Uploader {
  /** Sends the file as a multipart request and gives the answer's text. */
  send(upload: Upload): Promise<string>
}

/**
 * The facilities of the hybrid-app shell. Each one can be missing; `$qyNative` decides what the user
 * sees then. Operations reject with the platform's own errors; on some devices they throw
 * synchronously or never settle.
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
  /** Three numbers: "a.b.c". */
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
  /** Milliseconds for which the result stays on the screen. */
  resultDisplayDuration: number
  orientation: 'portrait' | 'landscape'
  disableAnimations: boolean
  disableSuccessBeep: boolean
}

export interface BarcodeScanner {
  /** Resolves with the code's text; empty if the user closed the scanner. */
  scan(options: BarcodeScannerOptions): Promise<string>
}

export interface BluetoothDevice {
  id: string
  name?: string
}

export interface Characteristic {
  service: string
  characteristic: string
  /** Such as "Notify" or "Write". */
  properties: string[]
}

export interface Peripheral extends BluetoothDevice {
  characteristics: Characteristic[]
}

/** Bluetooth Low Energy. An empty list of services finds every device. */
export interface Bluetooth {
  /** Rejects if Bluetooth is off. */
  isEnabled(): Promise<void>
  startScan(services: string[], onDevice: (device: BluetoothDevice) => void): Promise<void>
  stopScan(): Promise<void>
  /** `onLost` also runs if the connection breaks later. */
  connect(
    deviceId: string,
    onConnect: (peripheral: Peripheral) => void,
    onLost: (reason: unknown) => void,
  ): void
  disconnect(deviceId: string): Promise<void>
  /** Resolves when the notifications have started. */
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
  /** The JPEG quality, 0 to 100. */
  quality: number
  correctOrientation?: boolean
  maxWidth?: number
  maxHeight?: number
}

export interface Camera {
  /** Resolves with the base64 text of a JPEG; rejects with "No Image Selected" if the user took none. */
  getPicture(options: PictureOptions): Promise<string>
}

export interface DeviceInformation {
  platform: string
  uuid: string
  serial: string
}

export interface Files {
  /** Returns a file's address in the temporary or the external storage. */
  addressOf(fileName: string, place: 'temporary' | 'external'): Promise<string>
}

export interface Network {
  /** The kind of connection; "none" when offline. */
  type: string
}

export interface Printer {
  /** Prints a filled label on the handheld's built-in printer. */
  print(label: Record<string, string>): Promise<void>
}

/** Each call passes its own sequence number, by which the push service matches its responses. */
export interface PushService {
  start(): void
  /** Empty until the device is registered. */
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
  /** Starts recording into the named file. */
  start(fileName: string): Recording
}

/** Keeps secrets across restarts, outside the web view's storage. */
export interface SecureStore {
  /** Returns "" if there is no entry under the key. */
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
  /** Uploads the file as a multipart request and returns the response's text. */
  send(upload: Upload): Promise<string>
}

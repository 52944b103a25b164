export interface SecureHost {
  /** Explains the entry to whoever maintains the list. */
  label: string
  /** A host, optionally with a path. The app uses HTTPS for server addresses that contain it. */
  address: string
}

/** The build receives this list as JSON. */
export const secureHostList: SecureHost[] = JSON.parse(import.meta.env.VITE_SECURE_HOSTS || '[]')

/** Address prefixes of goods pictures: the first storage over HTTP and over HTTPS, and the second storage. */
export const pictureHosts = {
  plain: import.meta.env.VITE_PICTURE_HOST_PLAIN ?? '',
  secure: import.meta.env.VITE_PICTURE_HOST_SECURE ?? '',
  second: import.meta.env.VITE_PICTURE_HOST_SECOND ?? '',
}

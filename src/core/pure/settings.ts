export interface SecureHost {
  /** Names the entry for whoever maintains the list. */
  label: string
  /** A host, optionally with a path: servers whose address contains it are reached over "https". */
  address: string
}

/** Given to the build as a JSON list. */
export const secureHostList: SecureHost[] = JSON.parse(import.meta.env.VITE_SECURE_HOSTS || '[]')

/** The prefixes of goods pictures: the first storage by plain HTTP and by HTTPS, and the second storage. */
export const pictureHosts = {
  plain: import.meta.env.VITE_PICTURE_HOST_PLAIN ?? '',
  secure: import.meta.env.VITE_PICTURE_HOST_SECURE ?? '',
  second: import.meta.env.VITE_PICTURE_HOST_SECOND ?? '',
}

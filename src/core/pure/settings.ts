export interface SecureHost {
  /** Names the entry for whoever maintains the list. */
  label: string
  /** A host, optionally with a path: servers whose address contains it are reached over "https". */
  address: string
}

const hosts: string | undefined = import.meta.env.VITE_SECURE_HOSTS

/** Given to the build as JSON: VITE_SECURE_HOSTS='[{"label":"Head office","address":"scm.example.com"}]' */
export const secureHostList: SecureHost[] = hosts ? JSON.parse(hosts) : []

/** The prefixes of goods pictures: the first storage by plain HTTP and by HTTPS, and the second storage. */
export const pictureHosts = {
  plain: import.meta.env.VITE_PICTURE_HOST_PLAIN ?? '',
  secure: import.meta.env.VITE_PICTURE_HOST_SECURE ?? '',
  second: import.meta.env.VITE_PICTURE_HOST_SECOND ?? '',
}

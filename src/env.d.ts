interface ViteTypeOptions {
  /** A setting that isn't listed here is a type error. */
  strictImportMetaEnv: unknown
}

/** What can be set for a build; the README says what each setting means. */
interface ImportMetaEnv {
  readonly VITE_NORTHMILL_ADDRESS?: string
  readonly VITE_LARCH_ADDRESS?: string
  readonly VITE_SECURE_HOSTS?: string
  readonly VITE_PICTURE_HOST_PLAIN?: string
  readonly VITE_PICTURE_HOST_SECURE?: string
  readonly VITE_PICTURE_HOST_SECOND?: string
}

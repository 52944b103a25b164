interface ViteTypeOptions {
  /** Makes settings that aren't listed here a type error. */
  strictImportMetaEnv: unknown
}

/** The build settings; the README describes them. */
interface ImportMetaEnv {
  readonly VITE_NORTHMILL_ADDRESS?: string
  readonly VITE_LARCH_ADDRESS?: string
  readonly VITE_SECURE_HOSTS?: string
  readonly VITE_PICTURE_HOST_PLAIN?: string
  readonly VITE_PICTURE_HOST_SECURE?: string
  readonly VITE_PICTURE_HOST_SECOND?: string
}

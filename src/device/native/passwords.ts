import { shell } from '../shell'
import { debug } from './refusal'

const KEY = 'loginerPassword'

/**
 * The password of the silent sign-in. A store that fails costs the user one typed sign-in, never the
 * start of the app or the sign-in itself.
 */
export const passwords = {
  async read(): Promise<string> {
    try {
      return await shell.secureStore.read(KEY)
    } catch (error) {
      debug(`secureStore ${error}`)
      return ''
    }
  },
  async save(password: string): Promise<void> {
    try {
      await (password ? shell.secureStore.write(KEY, password) : shell.secureStore.remove(KEY))
    } catch (error) {
      debug(`secureStore ${error}`)
    }
  },
}

import { shell } from '../shell'
import { attempt } from './attempt'
import { debug } from './refusal'

const KEY = 'loginerPassword'

const warn = (error: unknown) => debug(`secureStore ${error}`)

/**
 * The password of the silent sign-in. A store that fails costs the user one typed sign-in, never the
 * start of the app or the sign-in itself.
 */
export const passwords = {
  async read(): Promise<string> {
    const kept = await attempt(shell.secureStore, (store) => store.read(KEY)).catch(warn)
    return kept ?? ''
  },
  save: (password: string): Promise<void> =>
    attempt(shell.secureStore, (store) => (password ? store.write(KEY, password) : store.remove(KEY))).catch(
      warn,
    ),
}

import { shell } from '../shell'
import { attempt } from './attempt'
import { debug } from './refusal'

const KEY = 'loginerPassword'

const warn = (error: unknown) => debug(`secureStore ${error}`)

/**
 * The password for the silent sign-in. If the store fails, the user has to type the password
 * once; the app still starts.
 */
export const passwords = {
  async read(): Promise<string> {
    const kept = await attempt(shell.secureStore, (safe) => safe.read(KEY)).catch(warn)
    return kept ?? ''
  },
  save: (password: string): Promise<void> =>
    attempt(shell.secureStore, (safe) => (password ? safe.write(KEY, password) : safe.remove(KEY))).catch(
      warn,
    ),
}

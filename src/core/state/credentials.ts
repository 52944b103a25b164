/**
 * Stores the password for the silent sign-in. The app installs the platform's secure store here at its start;
 * the key-value storage never holds the password.
 */
export interface PasswordKeeper {
  read(): Promise<string>
  save(password: string): unknown
}

let keeper: PasswordKeeper | undefined

export function keepPasswordsIn(next: PasswordKeeper): void {
  keeper = next
}

/** Returns the saved password, or "". The secure store can be slow; only the silent sign-in waits for it. */
export const readPassword = async (): Promise<string> => (await keeper?.read()) ?? ''

export function savePassword(password: string): void {
  keeper?.save(password)
}

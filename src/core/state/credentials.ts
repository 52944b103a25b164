/**
 * Where the password of the silent sign-in is kept. The start-up puts the platform's secure store in
 * this place; the key-value storage never holds the password.
 */
export interface PasswordKeeper {
  read(): Promise<string>
  save(password: string): unknown
}

let keeper: PasswordKeeper | undefined

export function keepPasswordsIn(next: PasswordKeeper): void {
  keeper = next
}

/** Empty when none is kept. A slow store may take its time: only the silent sign-in waits for it. */
export const readPassword = async (): Promise<string> => (await keeper?.read()) ?? ''

export function savePassword(password: string): void {
  keeper?.save(password)
}

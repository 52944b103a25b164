/**
 * Where the password of the silent sign-in is kept. The start-up puts the platform's secure store in
 * this place; the key-value storage never holds the password.
 */
export interface PasswordKeeper {
  save(password: string): void
}

let keeper: PasswordKeeper | undefined

export function keepPasswordsIn(next: PasswordKeeper): void {
  keeper = next
}

export function savePassword(password: string): void {
  keeper?.save(password)
}

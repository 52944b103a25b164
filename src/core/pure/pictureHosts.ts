import { pictureHosts } from './settings'

/** Returns a picture's address on another configured host, or the same address if it is on none of them. */
export function otherPictureHost(address: string, { plain, secure, second } = pictureHosts): string {
  const moves = [
    [second, secure],
    [plain, second],
    [secure, second],
  ]
  for (const [from, to] of moves) {
    if (from && to && address.startsWith(from)) return to + address.slice(from.length)
  }
  return address
}

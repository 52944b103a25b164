import { pictureHosts } from './settings'

/** The same picture on another of the configured hosts, or at its own address when it is on none of them. */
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

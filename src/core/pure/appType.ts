/** The two kinds of server. */
export type AppType = 'cld' | 'j4'

export function getAppType(address: string): AppType {
  return address.includes('vovad') && !address.includes('j4') ? 'cld' : 'j4'
}

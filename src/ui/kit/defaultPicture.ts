import goodsPicture from './goodsPicture.svg'

/** The default picture; so far every kind of goods has the same. */
export const getDefaultImg = (_kind?: string): string => goodsPicture

/** For a picture's error event: shows the default picture instead. */
export const errorImg = (kind?: string) => (event: Event) => {
  const picture = event.target as HTMLImageElement
  const address = getDefaultImg(kind)
  // The default picture can fail too, and must not be tried for ever.
  if (picture.getAttribute('src') !== address) picture.src = address
}

import goodsPicture from './goodsPicture.svg'

/** Returns the default picture, which is the same for every kind so far. */
export const getDefaultImg = (_kind?: string): string => goodsPicture

/** Returns a handler for a picture's error event, which shows the default picture instead. */
export const errorImg = (kind?: string) => (event: Event) => {
  const picture = event.target as HTMLImageElement
  const address = getDefaultImg(kind)
  // The default picture can fail, too: setting it again would loop for ever.
  if (picture.getAttribute('src') !== address) picture.src = address
}

/** Pixels of the longer side. Labels are still readable. */
const LONGEST_SIDE = 1280
/** The quality that the device uses for all pictures. */
const QUALITY = 0.3

async function redraw(address: string): Promise<string> {
  const image = new Image()
  image.src = address
  await image.decode()
  const scale = LONGEST_SIDE / Math.max(image.width, image.height)
  const canvas = document.createElement('canvas')
  const paper = canvas.getContext('2d')
  if (scale >= 1 || !paper) return address
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  paper.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', QUALITY)
}

/**
 * Makes a photo small enough for a slow network: a phone's camera produces ten times as much. It returns small
 * photos unchanged, and those that are too large for the web view, whose canvas then gives an empty address.
 */
export async function shrinkPhoto(address: string): Promise<string> {
  const small = await redraw(address).catch(() => '')
  return small.startsWith('data:image/') ? small : address
}

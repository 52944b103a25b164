import type { Shell } from '../types'

let count = 0

/** Draws a picture with its own number and colour. */
async function getPicture(): Promise<string> {
  count += 1
  const canvas = document.createElement('canvas')
  canvas.width = 400
  canvas.height = 300
  const paper = canvas.getContext('2d')
  if (paper) {
    paper.fillStyle = `hsl(${count * 70} 45% 55%)`
    paper.fillRect(0, 0, 400, 300)
    paper.fillStyle = '#fff'
    paper.font = '160px sans-serif'
    paper.fillText(String(count), 150, 205)
  }
  return canvas.toDataURL('image/jpeg', 0.3).split(',')[1] ?? ''
}

export const playedCamera: Shell['camera'] = { getPicture }

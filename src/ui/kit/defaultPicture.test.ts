import { expect, it, vi } from 'vitest'
import { errorImg, getDefaultImg } from './defaultPicture'

it('puts the default picture in the place of a broken one, once', () => {
  const picture = document.createElement('img')
  const write = vi.spyOn(picture, 'src', 'set')
  picture.addEventListener('error', errorImg('item'))
  picture.dispatchEvent(new Event('error'))
  picture.dispatchEvent(new Event('error'))
  expect(picture.getAttribute('src')).toBe(getDefaultImg())
  expect(write).toHaveBeenCalledOnce()
})

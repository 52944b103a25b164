import { expect, it, vi } from 'vitest'
import { errorImg, getDefaultImg } from './defaultPicture'

it('replaces a broken picture by the default one, but only once', () => {
  const picture = document.createElement('img')
  const write = vi.spyOn(picture, 'src', 'set')
  picture.addEventListener('error', errorImg('item'))
  picture.dispatchEvent(new Event('error'))
  picture.dispatchEvent(new Event('error'))
  expect(picture.getAttribute('src')).toBe(getDefaultImg())
  expect(write).toHaveBeenCalledOnce()
})

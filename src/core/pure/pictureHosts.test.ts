import { expect, test } from 'vitest'
import { otherPictureHost } from './pictureHosts'

test("moves a picture's address to the other host", () => {
  const hosts = { plain: 'http://a/', secure: 'https://b/', second: 'https://c/' }
  const moved = ['http://a/1', 'https://b/1', 'https://c/1', 'http://d/1'].map((address) =>
    otherPictureHost(address, hosts),
  )
  expect(moved).toEqual(['https://c/1', 'https://c/1', 'https://b/1', 'http://d/1'])
})

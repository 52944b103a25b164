/*
 * Checks `refuseFile` at its edges: several dots, capital letters, no dot at all, and a size of
 * exactly 5 MB, which still passes.
 */
import { expect, test } from 'vitest'
import { refuseFile, type FileKind } from './fileKinds'

test.each<[string, number, FileKind, string | undefined]>([
  ['收货.照片.jpg', 5, 'image', undefined],
  ['photo.JPG', 1, 'image', '只支持格式为：.jpg，.jpeg，.png，.gif的文件'],
  ['word', 1, 'word', '只支持格式为：.doc，.docx的文件'],
  ['photo.png', 5.1, 'image', '文件大小不能超过5MB'],
])('%s of %d MB as %s', (name, megabytes, kind, refusal) => {
  const file = new File([], name)
  // Overrides the size of an empty file, without allocating megabytes.
  Object.defineProperty(file, 'size', { value: megabytes * 1024 * 1024 })
  expect(refuseFile(file, kind, 5)).toBe(refusal)
})

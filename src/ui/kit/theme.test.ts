import { expect, it } from 'vitest'

const files = import.meta.glob<string>(['/src/**/*.{vue,css}', '!**/theme.css', '!/src/gallery/**'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

it('holds all colours: no other style writes one', () => {
  const colours = Object.entries(files).flatMap(([file, text]) =>
    (text.match(/#[\da-f]{3,8}\b|\brgba?\(/gi) ?? []).map((colour) => `${file}: ${colour}`),
  )
  expect(Object.keys(files).length).toBeGreaterThan(100)
  expect(colours).toEqual([])
})

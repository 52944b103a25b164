import { expect, it, vi } from 'vitest'
import { isIOS, platformIs } from './platform'

it.each([
  [
    'Mozilla/5.0 (iPhone; CPU iPhone OS 12_1_4 like Mac OS X) AppleWebKit/605.1.15',
    { iOS: '12.1.4', iPhone: true },
  ],
  ['Mozilla/5.0 (iPad; CPU OS 13_3 like Mac OS X) AppleWebKit/605.1.15', { iOS: '13.3', iPhone: false }],
  ['Mozilla/5.0 (Linux; Android 8.1.0; PDA) AppleWebKit/537.36', { Android: '8.1.0' }],
  ['Mozilla/5.0 (X11; Linux x86_64)', {}],
])('reads the platform from %s', (agent, platform) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent)
  expect(platformIs()).toEqual(platform)
  expect(isIOS()).toBe('iPhone' in platform && platform.iPhone)
})

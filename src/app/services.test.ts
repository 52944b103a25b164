import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { installServices } from './services'

/** Renders an expression in a template. */
const written = (expression: string) =>
  mount({ template: `{{ ${expression} }}` }, { global: { plugins: [installServices] } }).text()

it.each([
  ['filterPrice(1.005, {})', '1.01'],
  ["filterPrice('12.5 元', { len: 3, pushZero: false })", '12.5'],
  ["filterPrice('无', {})", '0.00'],
  ['filterTaxes(0.13)', '13'],
  ['filterTaxes(0.065)', '6.5'],
  ['filterDateYMD(1672877989000)', '2023-01-05'],
  ['filterDateYMDHM(1672877989000)', '2023-01-05 08:19:49'],
  ['filterDateYMD(null) + filterDateYMDHM(undefined)', ''],
  ["$qyGetAppSubject('com.kestrow.lumaEdi').appSubjectName", '云仓行'],
  ["$qyCommon.orderFilterEndDate().slice(-5) + $qyUtils.getAppType('')", '23:59j4'],
])('a template can write %s', (expression, text) => {
  expect(written(expression)).toBe(text)
})

it('ignores a style that is set already', () => {
  const set = "$qyStylusDynamic.setStyle('fontSizeType', 'large')"
  expect(written(`${set} + ' ' + ${set} + ' ' + $qyStylusDynamic.getStyle('fontSizeType')`)).toBe(
    'true false large',
  )
})

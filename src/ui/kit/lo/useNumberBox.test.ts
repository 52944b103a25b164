/*
 * Types into, focuses and leaves number inputs as a user would, and checks both the text shown and
 * the numbers reported. The two may differ while the input has the focus: the text stays as typed,
 * and the value follows the screen. A test plays the screen by calling `setProps`; one that
 * doesn't stands for a screen that keeps its value. Loops over several components hold them to the
 * same behaviour.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { toFixedParseNumber } from '@/core/pure/numbers'
import ProNumberField from '../pro/ProNumberField.vue'
import LoNumberInput from './LoNumberInput.vue'
import LoStepper from './LoStepper.vue'

// Each row gives the props, the text at the start and the `input` events, where undefined means
// none. A default is reported if it differs from `Number(value)`: a missing value gives NaN, so 1
// is reported, while null gives 0, which equals the default 0.
test.each([
  [{}, '1', [[1]]],
  [{ value: null, defaultValue: 0 }, '0', undefined],
  [{ value: '12.50', pointSize: 2 }, '12.5', undefined],
  [{ defaultValue: 250, max: '200' }, '200', [[200]]],
  // Showing a value that is out of range doesn't change it.
  [{ value: 250, max: '200' }, '250', undefined],
  [{ value: 5.7, integer: true }, '5', undefined],
  [{ isEmptyValue: true }, '', [['']]],
  // A line that is drawn again keeps its amount.
  [{ value: 12, isEmptyValue: true }, '12', undefined],
])('with %j a box starts at %j', (props, text, reported) => {
  const box = mount(LoNumberInput, { props })
  expect(box.get('input').element.value).toBe(text)
  expect(box.emitted('input')).toEqual(reported)
  expect(box.emitted('change')).toBeUndefined()
})

test('shows a value that the screen sets, unless it equals the number being typed', async () => {
  const box = mount(LoStepper, { props: { value: 12, min: 0, pointSize: 2 } })
  const input = box.get('input')
  await input.trigger('focus')
  await input.setValue('')
  await box.setProps({ value: 0 })
  // The emptied text counts as 0, so the 0 from the screen doesn't replace it and the next digit
  // isn't typed behind a zero.
  expect(input.element.value).toBe('')
  await input.setValue('3.')
  await box.setProps({ value: 3 })
  expect(input.element.value).toBe('3.')
  await box.setProps({ value: 7 })
  expect(input.element.value).toBe('7')
})

test('a screen may round a number while it is being typed', async () => {
  for (const component of [LoStepper, LoNumberInput, ProNumberField]) {
    const store = (typed: unknown) => box.setProps({ value: toFixedParseNumber(typed, 2) })
    const box = mount(component, { props: { value: 5, pointSize: 4, onChange: store } })
    const input = box.get('input')
    await input.trigger('focus')
    await input.setValue('')
    // After 78.456 the screen stores 78.46. The text must survive that, or the last key would make
    // 78.467.
    for (const key of '78.4567') await input.setValue(input.element.value + key)
    expect(input.element.value).toBe('78.4567')
    await input.trigger('blur')
    await nextTick()
    // 78.456 and 78.4567 both round to 78.46, so the last key doesn't change the prop and no
    // watcher runs. The rounded number appears only after leaving, one tick later.
    expect([box.props('value'), input.element.value]).toEqual([78.46, '78.46'])
  }
})

test('an input shows the bound value after the user leaves it, even if the screen has not changed it', async () => {
  for (const component of [LoStepper, LoNumberInput, ProNumberField]) {
    // Some screens keep their value whatever is typed: the money of a gift stays 0.
    const input = mount(component, { props: { value: 0, min: 0 } }).get('input')
    await input.trigger('focus')
    await input.setValue('14')
    expect(input.element.value).toBe('14')
    await input.trigger('blur')
    await nextTick()
    expect(input.element.value).toBe('0')
  }
})

test('a value with more decimals than may be typed can be corrected, and stays when it is not', async () => {
  for (const component of [LoStepper, LoNumberInput, ProNumberField]) {
    const box = mount(component, { props: { value: 1.23456, pointSize: 4 } })
    const input = box.get('input')
    await input.trigger('focus')
    // Cut off, not rounded, which would give 1.2346.
    expect(input.element.value).toBe('1.2345')
    // An input method is opened and cancelled.
    for (const composed of ['1.2345a', '1.2345']) {
      input.element.value = composed
      input.element.dispatchEvent(new InputEvent('input', { isComposing: true }))
    }
    await input.trigger('compositionend')
    await input.trigger('blur')
    // The composed text ends as it began, so it isn't a change, and leaving brings back all the
    // decimals.
    expect(box.emitted('change')).toBeUndefined()
    expect(input.element.value).toBe('1.23456')

    await input.trigger('focus')
    // Typing the shown number is a change, too.
    for (const typed of ['1.2345', '1.234']) await input.setValue(typed)
    // Without an input method, 1.2345 counts as typed because it differs from the stored 1.23456;
    // 1.234 is the second change.
    expect(box.emitted('change')).toHaveLength(2)
  }
})

test('an input that gets the focus without typing keeps its value, even if that is out of range', async () => {
  for (const component of [LoStepper, LoNumberInput, ProNumberField]) {
    const box = mount(component, { props: { value: -3, min: 0 } })
    const input = box.get('input')
    await input.trigger('focus')
    await input.trigger('blur')
    // -3 is below `min`, but just visiting the input must not alter it. Once the user has typed,
    // leaving corrects the number to 0.
    expect(box.emitted('input')).toBeUndefined()
    await input.trigger('focus')
    await input.setValue('-4')
    await input.trigger('blur')
    expect(box.emitted('input')?.at(-1)).toEqual([0])
  }
})

test('an input scrolls into view when the keyboard is up, unless the user has left it', async () => {
  vi.useFakeTimers()
  const input = mount(LoNumberInput).get('input')
  const scrollIntoView = vi.spyOn(input.element, 'scrollIntoView')
  await input.trigger('focus')
  await input.trigger('blur')
  // Lets the timer started by the focus run out: it still fires, but finds that the input has been
  // left.
  vi.advanceTimersByTime(500)
  expect(scrollIntoView).not.toHaveBeenCalled()
  await input.trigger('focus')
  vi.advanceTimersByTime(500)
  expect(scrollIntoView).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('with asyncChange, an input shows only numbers that the screen accepts', async () => {
  const box = mount(LoNumberInput, { props: { value: 5, asyncChange: true, max: 9 } })
  const input = box.get('input')
  await input.setValue('52')
  // 52 is reported although `max` is 9, since the screen decides. It doesn't set `value`, so the 5
  // returns.
  expect(box.emitted('change')).toEqual([[52]])
  expect(input.element.value).toBe('5')
})

test('steps are rounded and kept in range; "plus" reports the number before it is brought into range', async () => {
  const stepper = mount(LoStepper, { props: { value: 0.2, min: 0, max: 0.35, step: '0.1', pointSize: 2 } })
  const plus = stepper.get('[aria-label="增加"]')
  await plus.trigger('click')
  await plus.trigger('click')
  await plus.trigger('click')
  // 0.2 + 0.1 is rounded to 0.3. The next step reaches 0.4, which `plus` reports and `change` cuts
  // to 0.35. The third click starts at the maximum and gives only `overlimit`.
  expect(stepper.emitted('change')).toEqual([[0.3], [0.35]])
  expect(stepper.emitted('plus')).toEqual([[0.3], [0.4]])
  expect(stepper.emitted('overlimit')).toEqual([['plus']])
})

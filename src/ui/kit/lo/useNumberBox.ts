import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { clampNumber, cleanNumber, fillNumber, typeNumber, type NumberLimits } from '@/core/pure/numberInput'
import { formatNumByPoint, readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { isDef } from '@/core/pure/values'
import { showText, useSelecting, useTyping, type TextBox } from '../typing'

export interface NumberProps extends NumberLimits {
  value?: unknown
  /** The number behind `value`, if the screen rounds it: typing the rounded one is a change. */
  exact?: unknown
  disabled?: boolean
  /** Reports typed numbers without showing them: the screen accepts one by setting `value`. */
  asyncChange?: boolean
  /** Used if `value` is missing. */
  defaultValue?: number | string
}

export interface NumberBoxProps extends NumberProps {
  /** Allows an empty input, whose value is ''. */
  isEmptyValue?: boolean
  /** Scrolls the input to the middle of the screen when the phone's keyboard is up, after `focusViewTime` milliseconds. */
  focusView?: boolean
  focusViewTime?: number
  inputWidth?: string
}

export interface NumberEvents {
  (event: 'update:value', value: number | string): void
  (event: 'input', value: number | string): void
  (event: 'change', value: number | string): void
  (event: 'focus', native: FocusEvent): void
  (event: 'blur', native: FocusEvent): void
}

interface Options {
  /** Shows 0 in place of an empty text, and reports text instead of numbers while the user types. */
  filled?: boolean
  /** Corrects the value when the user leaves the input. */
  toRange?: (value: unknown) => number
}

/** The logic that all number inputs share: the value, the text shown, and the check of each keystroke. */
export function useNumberBox(
  props: Readonly<NumberBoxProps>,
  emit: NumberEvents,
  input: Readonly<Ref<{ focus(): void } | null>>,
  { filled = false, toRange = (value) => clampNumber(value, props) }: Options = {},
) {
  const isEmpty = (value: unknown) => props.isEmptyValue === true && (value ?? '') === ''
  const cleaned = (bound: unknown) => (isEmpty(bound) ? '' : cleanNumber(bound, props.integer))
  const fromDefault = () => (isEmpty(props.value) ? '' : toRange(props.defaultValue))

  const value = ref<number | string>(isDef(props.value) ? cleaned(props.value) : fromDefault())
  /** The text as typed: "12." and "007" stay until the user leaves the input. */
  const text = ref(String(value.value))
  let isFocused = false
  /** Whether the user has typed since the input got the focus. Otherwise its value isn't corrected on leaving. */
  let isTyped = false

  /** Selects the phone's keypad: it has a decimal point only if decimals are allowed. */
  const inputmode = computed(() => (props.integer || String(props.pointSize) === '0' ? 'numeric' : 'decimal'))

  // Reports the default for a missing value, but never a corrected one: showing a number must not change it.
  if (!isDef(props.value) && value.value !== Number(props.value)) {
    emit('update:value', value.value)
    emit('input', value.value)
  }

  const selecting = useSelecting()

  const isTextOfValue = (typed: string) => readNumber(typed) === readNumber(value.value)

  function isTextRounded(): boolean {
    const [, decimals = ''] = String(value.value).split('.')
    return toFixedParseNumber(readNumber(text.value), decimals.length) === readNumber(value.value)
  }

  watch(
    () => props.value,
    (bound) => {
      if (bound === value.value) return
      value.value = cleaned(bound)
      // A screen may store an emptied input as 0, and 78.456 as 78.46. The next digit belongs to what was typed.
      if (!isFocused || !isTextRounded()) text.value = String(value.value)
    },
  )

  function report(changed: number | string): void {
    emit('update:value', changed)
    emit('input', changed)
    emit('change', changed)
  }

  function set(changed: number): void {
    value.value = changed
    text.value = String(changed)
    report(changed)
  }

  function read(typed: string): number | string {
    if (filled) return props.integer ? typed.replace('.', '') : typed
    return /\d/.test(typed) ? cleanNumber(typed) : ''
  }

  const typing = useTyping((typed, box, isComposed) => {
    const limits = props.asyncChange ? { integer: props.integer, pointSize: null } : props
    const accepted = typeNumber(filled ? fillNumber(typed) : typed, limits, text.value)
    const isShown = accepted === text.value
    // Typing the shown text again is a change if the number has further decimals. But an input method may have been cancelled.
    const isRetyped =
      isShown &&
      typed === accepted &&
      !isComposed &&
      readNumber(typed) !== readNumber(props.exact ?? value.value)
    if (accepted === undefined || (isShown && !isRetyped)) return showText(box, text.value)
    isTyped = true
    if (props.asyncChange) return void offer(accepted, box)
    showText(box, accepted)
    text.value = accepted
    // "7." is still 7: there is no change to report.
    if (read(accepted) === value.value && !isRetyped) return
    value.value = read(accepted)
    report(value.value)
  })

  /** Lets the screen decide: if it accepts the number, the text stays as typed; otherwise the old text returns. */
  async function offer(typed: string, box: TextBox): Promise<void> {
    if (read(typed) !== value.value) report(read(typed))
    await nextTick()
    if (isTextOfValue(typed)) text.value = typed
    showText(box, text.value)
  }

  function onFocus(event: FocusEvent): void {
    const box = event.target as HTMLInputElement
    isFocused = true
    // Cuts off surplus decimals: with them, even a deletion would be refused.
    text.value = String(formatNumByPoint(value.value, Number(props.pointSize ?? Infinity)))
    showText(box, text.value)
    // A 5 typed before a 0 would make 50.
    selecting.onFocus(event)
    emit('focus', event)
    if (!props.focusView) return
    setTimeout(() => {
      // Doesn't scroll back if the user has left the input meanwhile.
      if (isFocused) box.scrollIntoView({ block: 'center' })
    }, props.focusViewTime)
  }

  /** Shows the bound value again if the screen has kept it in spite of the typing: its watcher doesn't run then. */
  async function showBound(): Promise<void> {
    await nextTick()
    const bound = isDef(props.value) ? cleaned(props.value) : value.value
    if (isFocused || bound === value.value) return
    value.value = bound
    text.value = String(bound)
  }

  function onBlur(event: FocusEvent): void {
    typing.finish(event)
    if (isTyped) void showBound()
    const left = !isTyped || isEmpty(value.value) ? value.value : toRange(value.value)
    isFocused = isTyped = false
    if (typeof left === 'string' || left === value.value) text.value = String(left)
    else set(left)
    emit('blur', event)
  }

  return {
    value,
    text,
    inputmode,
    set,
    report,
    /** Event listeners for the input element. */
    listeners: {
      input: typing.onInput,
      compositionend: typing.onCompositionend,
      focus: onFocus,
      click: selecting.onClick,
      blur: onBlur,
    },
    setFocus: () => input.value?.focus(),
  }
}

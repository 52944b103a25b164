import { computed, ref, watch, type Ref } from 'vue'
import { clampNumber, cleanNumber, typeNumber, type NumberLimits } from '@/core/pure/numberInput'
import { formatNumByPoint, isEqualNumberString, readNumber } from '@/core/pure/numbers'

export interface NumberBoxProps extends NumberLimits {
  value?: unknown
  disabled?: boolean
  /** Only reports what is typed: the screen decides, by setting the value. */
  asyncChange?: boolean
  /** Stands in where no value is bound. */
  defaultValue?: number | string
  /** May be empty; the value is then the empty text. */
  isEmptyValue?: boolean
  /** Brings the box to the middle of the screen, once the phone's keyboard is up. */
  focusView?: boolean
  focusViewTime?: number
  inputWidth?: string
}

/** A number, or the empty text. */
export type NumberBoxValue = number | ''

export interface NumberBoxEvents {
  (event: 'update:value' | 'input' | 'change', value: NumberBoxValue): void
  (event: 'focus' | 'blur', native: FocusEvent): void
}

/** Puts a text into the box that is typed in; the caret keeps its place before the same characters. */
export function showText(input: HTMLInputElement, text: string): void {
  if (input.value === text) return
  const behindCaret = input.value.length - (input.selectionEnd ?? 0)
  input.value = text
  const caret = Math.max(0, text.length - behindCaret)
  input.setSelectionRange(caret, caret)
}

/** What the number input and the stepper share: one box, its value and what becomes of a keystroke. */
export function useNumberBox(
  props: Readonly<NumberBoxProps>,
  emit: NumberBoxEvents,
  input: Readonly<Ref<HTMLInputElement | null>>,
) {
  const value = ref<NumberBoxValue>(startValue())
  /** As typed: "12." and "007" stay while the user is at them. */
  const text = ref(String(value.value))
  let isFocused = false

  // Number(undefined) equals nothing: a value that was not bound is always reported.
  if (value.value !== props.value && value.value !== Number(props.value)) {
    emit('update:value', value.value)
    emit('input', value.value)
  }

  watch(
    () => props.value,
    (bound) => {
      if (bound === value.value) return
      value.value = isEmpty(bound) ? '' : cleanNumber(bound, props.integer)
      const isBeingTyped = isFocused && readNumber(text.value) === readNumber(value.value)
      if (!isBeingTyped) text.value = String(value.value)
    },
  )

  function isEmpty(bound: unknown): boolean {
    return props.isEmptyValue === true && (bound ?? '') === ''
  }

  function startValue(): NumberBoxValue {
    return isEmpty(props.value) ? '' : clampNumber(props.value ?? props.defaultValue, props)
  }

  function report(changed: NumberBoxValue): void {
    emit('update:value', changed)
    emit('input', changed)
    emit('change', changed)
  }

  function set(changed: NumberBoxValue): void {
    value.value = changed
    text.value = String(changed)
    report(changed)
  }

  const readTyped = (typed: string) => (/\d/.test(typed) ? cleanNumber(typed, props.integer) : '')

  function onInput(event: Event): void {
    const box = event.target as HTMLInputElement
    if ((event as InputEvent).isComposing) return
    const typed = box.value
    const accepted = props.asyncChange ? undefined : typeNumber(typed, props)
    showText(box, accepted ?? text.value)
    if (props.asyncChange) report(readTyped(typed))
    if (accepted === undefined || accepted === text.value) return
    text.value = accepted
    value.value = readTyped(accepted)
    report(value.value)
  }

  function onFocus(event: FocusEvent): void {
    isFocused = true
    // With more decimals than may be typed, even a deletion would be refused.
    text.value = String(formatNumByPoint(value.value, Number(props.pointSize ?? Infinity)))
    emit('focus', event)
    if (props.focusView) {
      setTimeout(() => input.value?.scrollIntoView({ block: 'center', inline: 'nearest' }), props.focusViewTime)
    }
  }

  function onBlur(event: FocusEvent): void {
    isFocused = false
    const left = isEmpty(value.value) ? '' : clampNumber(value.value, props)
    if (left === value.value) text.value = String(left)
    else set(left)
    emit('blur', event)
  }

  const box = computed(() => ({
    value: text.value,
    disabled: props.disabled,
    style: { width: props.inputWidth },
    onInput,
    onCompositionend: onInput,
    onFocus,
    onBlur,
  }))

  return { value, box, set, report, setFocus: () => input.value?.focus() }
}

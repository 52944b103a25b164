import { ref, watch, type Ref } from 'vue'
import { clampNumber, cleanNumber, fillNumber, typeNumber, type NumberLimits } from '@/core/pure/numberInput'
import { formatNumByPoint, readNumber } from '@/core/pure/numbers'

export interface NumberProps extends NumberLimits {
  value?: unknown
  disabled?: boolean
  /** Only reports what is typed: the screen decides, by setting the value. */
  asyncChange?: boolean
  /** Stands in where no value is bound. */
  defaultValue?: number | string
}

export interface NumberBoxProps extends NumberProps {
  /** May be empty; the value is then the empty text. */
  isEmptyValue?: boolean
  /** Brings the box to the middle of the screen, once the phone's keyboard is up. */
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
  /** The box always holds a number, and reports the text of it while the user types. */
  filled?: boolean
  /** What becomes of the value when the user leaves the box. */
  toRange?: (value: unknown) => number
}

type TextBox = HTMLInputElement | HTMLTextAreaElement

/** Puts a text into the box that is typed in; the caret keeps its place before the same characters. */
export function showText(box: TextBox, text: string): void {
  if (box.value === text) return
  const behindCaret = box.value.length - (box.selectionEnd ?? 0)
  box.value = text
  const caret = Math.max(0, text.length - behindCaret)
  box.setSelectionRange(caret, caret)
}

/** What all number inputs share: the value, the text in the box, and what becomes of a keystroke. */
export function useNumberBox(
  props: Readonly<NumberBoxProps>,
  emit: NumberEvents,
  input: Readonly<Ref<{ focus(): void } | null>>,
  { filled = false, toRange = (value) => clampNumber(value, props) }: Options = {},
) {
  const isEmpty = (value: unknown) => props.isEmptyValue === true && (value ?? '') === ''

  const value = ref<number | string>(isEmpty(props.value) ? '' : toRange(props.value ?? props.defaultValue))
  /** As typed: "12." and "007" stay while the user is at them. */
  const text = ref(String(value.value))
  let isFocused = false

  // Number(undefined) equals nothing: what stands in for an absent value is always reported.
  if (value.value !== props.value && value.value !== Number(props.value)) {
    emit('update:value', value.value)
    emit('input', value.value)
  }

  watch(
    () => props.value,
    (bound) => {
      if (bound === value.value) return
      value.value = isEmpty(bound) ? '' : cleanNumber(bound, props.integer)
      // A screen that stores the emptied box as 0 doesn't put a 0 before the next digit.
      const isBeingTyped = isFocused && readNumber(text.value) === readNumber(value.value)
      if (!isBeingTyped) text.value = String(value.value)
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
    if (filled) return typed
    return /\d/.test(typed) ? cleanNumber(typed) : ''
  }

  function onInput(event: Event): void {
    if ((event as InputEvent).isComposing) return
    const box = event.target as HTMLInputElement
    const limits = props.asyncChange ? { integer: props.integer, pointSize: null } : props
    const typed = typeNumber(filled ? fillNumber(box.value) : box.value, limits)
    const shown = props.asyncChange ? text.value : (typed ?? text.value)
    showText(box, shown)
    if (typed === undefined || typed === text.value) return
    if (props.asyncChange) return report(read(typed))
    text.value = typed
    value.value = read(typed)
    report(value.value)
  }

  function onFocus(event: FocusEvent): void {
    isFocused = true
    // With more decimals than may be typed, even a deletion would be refused.
    text.value = String(formatNumByPoint(value.value, Number(props.pointSize ?? Infinity)))
    emit('focus', event)
    if (!props.focusView) return
    const box = event.target as HTMLElement
    setTimeout(() => {
      // Whoever has gone on meanwhile isn't pulled back.
      if (isFocused) box.scrollIntoView({ block: 'center', inline: 'nearest' })
    }, props.focusViewTime)
  }

  function onBlur(event: FocusEvent): void {
    isFocused = false
    const left = isEmpty(value.value) ? '' : toRange(value.value)
    if (left === '' || left === value.value) text.value = String(left)
    else set(left)
    emit('blur', event)
  }

  return { value, text, set, report, onInput, onFocus, onBlur, setFocus: () => input.value?.focus() }
}

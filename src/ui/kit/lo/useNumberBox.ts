import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { clampNumber, cleanNumber, fillNumber, typeNumber, type NumberLimits } from '@/core/pure/numberInput'
import { formatNumByPoint, readNumber } from '@/core/pure/numbers'
import { isDef } from '@/core/pure/values'
import { showText, useTyping, type TextBox } from '../typing'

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

/** What all number inputs share: the value, the text in the box, and what becomes of a keystroke. */
export function useNumberBox(
  props: Readonly<NumberBoxProps>,
  emit: NumberEvents,
  input: Readonly<Ref<{ focus(): void } | null>>,
  { filled = false, toRange = (value) => clampNumber(value, props) }: Options = {},
) {
  const isEmpty = (value: unknown) => props.isEmptyValue === true && (value ?? '') === ''
  const take = (bound: unknown) => (isEmpty(bound) ? '' : cleanNumber(bound, props.integer))
  const fill = () => (isEmpty(props.value) ? '' : toRange(props.defaultValue))

  const value = ref<number | string>(isDef(props.value) ? take(props.value) : fill())
  /** As typed: "12." and "007" stay while the user is at them. */
  const text = ref(String(value.value))
  let isFocused = false
  /** Whether the click that sets the caret is still to come. */
  let isEntered = false
  /** Since the focus came: a box that was only touched leaves its value alone, whatever the limits. */
  let isTyped = false

  /** Keypads without a point, where none is of use. */
  const inputmode = computed(() => (props.integer || String(props.pointSize) === '0' ? 'numeric' : 'decimal'))

  // Only what fills in for an absent value is reported: a look at a figure doesn't change it.
  if (!isDef(props.value) && value.value !== Number(props.value)) {
    emit('update:value', value.value)
    emit('input', value.value)
  }

  const isTextOfValue = (typed: string) => readNumber(typed) === readNumber(value.value)

  watch(
    () => props.value,
    (bound) => {
      if (bound === value.value) return
      value.value = take(bound)
      // A screen that stores the emptied box as 0 doesn't put a 0 before the next digit.
      if (!isFocused || !isTextOfValue(text.value)) text.value = String(value.value)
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

  const typing = useTyping((typed, box) => {
    const limits = props.asyncChange ? { integer: props.integer, pointSize: null } : props
    const accepted = typeNumber(filled ? fillNumber(typed) : typed, limits, text.value)
    if (accepted === undefined || accepted === text.value) return showText(box, text.value)
    isTyped = true
    if (props.asyncChange) return void offer(accepted, box)
    showText(box, accepted)
    text.value = accepted
    // "7." is still 7: nothing that follows from it has changed.
    if (read(accepted) === value.value) return
    value.value = read(accepted)
    report(value.value)
  })

  /** The screen decides. When it takes the number, the text stays as typed; otherwise the old one returns. */
  async function offer(typed: string, box: TextBox): Promise<void> {
    if (read(typed) !== value.value) report(read(typed))
    await nextTick()
    if (isTextOfValue(typed)) text.value = typed
    showText(box, text.value)
  }

  function onFocus(event: FocusEvent): void {
    const box = event.target as HTMLInputElement
    isFocused = isEntered = true
    // With more decimals than may be typed, even a deletion would be refused.
    text.value = String(formatNumByPoint(value.value, Number(props.pointSize ?? Infinity)))
    showText(box, text.value)
    // What is typed first replaces the value: before a 0, a 5 would make 50.
    box.select()
    emit('focus', event)
    if (!props.focusView) return
    setTimeout(() => {
      // Whoever has gone on meanwhile isn't pulled back.
      if (isFocused) box.scrollIntoView({ block: 'center', inline: 'nearest' })
    }, props.focusViewTime)
  }

  /** The tap that brought the focus has set the caret after it. The next tap sets it for good. */
  function onClick(event: Event): void {
    if (isEntered) (event.target as HTMLInputElement).select()
    isEntered = false
  }

  /** A screen that makes its old value of what was typed, as for the money of a gift, has told the box nothing. */
  async function showBound(): Promise<void> {
    await nextTick()
    const bound = isDef(props.value) ? take(props.value) : value.value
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
    /** For the input itself. */
    listeners: {
      input: typing.onInput,
      compositionend: typing.onCompositionend,
      focus: onFocus,
      click: onClick,
      blur: onBlur,
    },
    setFocus: () => input.value?.focus(),
  }
}

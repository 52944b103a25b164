export type TextBox = HTMLInputElement | HTMLTextAreaElement

/** Returns the width that an input needs to show the whole text, as a CSS length. */
export function widthOf(text: string): string {
  const wide = text.match(/[^ -\u00ff]/g)?.length ?? 0
  // The 4 pixels are for the caret after the text.
  return `calc(${wide}em + ${text.length - wide}ch + 4px)`
}

/** Sets the text of an input while the user types. The caret stays before the same characters. */
export function showText(box: TextBox, text: string): void {
  if (box.value === text) return
  const behindCaret = box.value.length - (box.selectionEnd ?? 0)
  box.value = text
  const caret = Math.max(0, text.length - behindCaret)
  box.setSelectionRange(caret, caret)
}

/**
 * Returns event listeners that select an input's text when the user enters it: the next key or scanned code then
 * replaces the text.
 */
export function useSelecting() {
  /** Whether the input has got the focus, but not yet the click that belongs to the same tap. */
  let awaitsClick = false
  // On iPhones with iOS 12, the method `select` only sets the caret.
  const select = (box: TextBox) => box.setSelectionRange(0, box.value.length)

  return {
    onFocus(event: Event): void {
      awaitsClick = true
      select(event.target as TextBox)
    },
    /** Selects the text again after the tap that gave the focus, which has also set the caret. Later taps may set it. */
    onClick(event: Event): void {
      if (!awaitsClick) return
      awaitsClick = false
      const box = event.target as TextBox
      const { value } = box
      select(box)
      // WebKit sets the caret only after the click.
      setTimeout(() => document.activeElement === box && box.value === value && select(box))
    },
  }
}

/**
 * Passes each typed text to `take`. Text that an input method is still composing follows when the user
 * has chosen the characters, or leaves the input.
 */
export function useTyping(take: (text: string, box: TextBox, isComposed: boolean) => void) {
  let composed: string | undefined

  function onInput(event: Event): void {
    const box = event.target as TextBox
    const wasComposing = composed !== undefined
    composed = (event as InputEvent).isComposing ? box.value : undefined
    if (composed === undefined) take(box.value, box, wasComposing)
  }

  function onCompositionend(event: Event): void {
    if (composed !== undefined) takeComposed(event, (event.target as TextBox).value)
  }

  /**
   * To be called first in the blur handler. Some web views end the composition only after the blur event,
   * when Vant's field already shows its old text again.
   */
  function finish(event: FocusEvent): void {
    if (composed !== undefined) takeComposed(event, composed)
  }

  function takeComposed(event: Event, text: string): void {
    composed = undefined
    take(text, event.target as TextBox, true)
  }

  return { onInput, onCompositionend, finish }
}

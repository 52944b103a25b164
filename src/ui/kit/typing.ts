export type TextBox = HTMLInputElement | HTMLTextAreaElement

/** How wide a box must be to show a text whole, as a length for style sheets. */
export function widthOf(text: string): string {
  const wide = text.match(/[^ -\u00ff]/g)?.length ?? 0
  // A caret stands behind the text.
  return `calc(${wide}em + ${text.length - wide}ch + 4px)`
}

/** Puts a text into the box that is typed in; the caret keeps its place before the same characters. */
export function showText(box: TextBox, text: string): void {
  if (box.value === text) return
  const behindCaret = box.value.length - (box.selectionEnd ?? 0)
  box.value = text
  const caret = Math.max(0, text.length - behindCaret)
  box.setSelectionRange(caret, caret)
}

/**
 * Hands over each text that is typed into a box. What an input method composes isn't the text yet: it
 * follows when the user has chosen, or leaves the box.
 */
export function useTyping(take: (text: string, box: TextBox) => void) {
  let composed: string | undefined

  function onInput(event: Event): void {
    const box = event.target as TextBox
    composed = (event as InputEvent).isComposing ? box.value : undefined
    if (composed === undefined) take(box.value, box)
  }

  function onCompositionend(event: Event): void {
    if (composed !== undefined) takeComposed(event, (event.target as TextBox).value)
  }

  /**
   * Call it first when the box is left. Some web views end the composition only then, when the controls
   * kit's field shows its old text again.
   */
  function finish(event: FocusEvent): void {
    if (composed !== undefined) takeComposed(event, composed)
  }

  function takeComposed(event: Event, text: string): void {
    composed = undefined
    take(text, event.target as TextBox)
  }

  return { onInput, onCompositionend, finish }
}

/** Takes the focus from the current field: the phone's keyboard closes, and the screen receives scanned codes again. */
export function letFocusGo(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** No field has the focus any more: the phone's keyboard goes, and scanned codes are heard. */
export function letFocusGo(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

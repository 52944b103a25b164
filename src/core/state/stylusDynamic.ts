/** Styles that the user can change while the app runs, set as attributes of the root element. */
const attributes = { fontSizeType: 'data-font-size-type' } as const

export type StyleName = keyof typeof attributes

export const $qyStylusDynamic = {
  /** Returns false if the style already has this value. */
  setStyle(name: StyleName, value: string): boolean {
    const root = document.documentElement
    if (root.getAttribute(attributes[name]) === value) return false
    root.setAttribute(attributes[name], value)
    return true
  },
  getStyle(name: StyleName): string | null {
    return document.documentElement.getAttribute(attributes[name])
  },
}

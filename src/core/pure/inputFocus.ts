import { never } from './never'

/**
 * Handles the enter key in a form field: focuses the next field, or resolves after the last one, so that the
 * screen can submit. `fields` lists the form's fields in order.
 */
export async function inputAutoFocusMoblie<Name extends string>(
  name: Name,
  fields: readonly { name: Name; focus: () => void }[],
): Promise<void> {
  const index = fields.findIndex((field) => field.name === name)
  if (index === fields.length - 1 && index >= 0) return
  if (index >= 0) fields[index + 1]?.focus()
  return never()
}

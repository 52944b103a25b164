import { never } from './never'

/**
 * The enter key of a form's field: leads to the next field, and after the last one succeeds, so that
 * the screen submits the form. `fields` holds the form's fields in their order.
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

/**
 * Updates values that the user has left at their defaults, such as today's date in a list that is open over
 * midnight. `before` and `now`: the defaults then and now.
 */
export function followStart<Form extends object>(values: Form, before: object, now: object): Form {
  const [held, begun] = [values, before] as Record<string, unknown>[]
  const moved = Object.entries(now).filter(([name, value]) => {
    const start = begun?.[name]
    return value !== start && held?.[name] === start
  })
  return moved.length ? { ...values, ...Object.fromEntries(moved) } : values
}

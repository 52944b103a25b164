/** The server expects these characters unescaped, and a space as "+". */
const encode = (text: string) =>
  encodeURIComponent(text)
    .replace(/%(?:40|3A|24|2C|5B|5D)/g, decodeURIComponent)
    .replace(/%20/g, '+')

function asText(value: unknown): string {
  if (value instanceof Date) return value.toISOString()
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Leaves out null and undefined parameters; a list gives one `name[]` per element. */
export function queryString(parameters: Record<string, unknown>): string {
  return Object.entries(parameters)
    .flatMap(([name, value]): [string, unknown][] =>
      Array.isArray(value) ? value.map((element) => [`${name}[]`, element]) : [[name, value]],
    )
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encode(name)}=${encode(asText(value))}`)
    .join('&')
}

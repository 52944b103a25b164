/** The server reads these characters as they are, and a blank as "+". */
const encode = (text: string) =>
  encodeURIComponent(text)
    .replace(/%(?:40|3A|24|2C|5B|5D)/g, decodeURIComponent)
    .replace(/%20/g, '+')

function asText(value: unknown): string {
  if (value instanceof Date) return value.toISOString()
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** A null or missing value leaves its parameter out; a list gives one `name[]` for each element. */
export function queryString(parameters: Record<string, unknown>): string {
  return Object.entries(parameters)
    .flatMap(([name, value]): [string, unknown][] =>
      Array.isArray(value) ? value.map((element) => [`${name}[]`, element]) : [[name, value]],
    )
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encode(name)}=${encode(asText(value))}`)
    .join('&')
}

/** One reading of the scale, made from one of its messages. Weights are kilograms. */
export type WeightInfo =
  | { type: 'stable' | 'OkStable'; instructStr: string; weight: number; zero: boolean; tare: boolean }
  | { type: 'unstable' | 'tare' | 'OKTare'; instructStr: string; weight: number }
  | { type: 'OK' }

export type WeightType = WeightInfo['type']

interface WeightTypeTool {
  test(text: string): boolean
  /** Nothing when the message is broken off. */
  read(text: string): WeightInfo | undefined
}

/** The scale sends its digits in reverse; the point stands behind the third of the upright ones. */
export function weightStr2Num(digits: string, sign = ''): number {
  const upright = [...digits].reverse().join('')
  // Not -0 either, which an empty scale sends now and then.
  return Number(`${sign}${upright.slice(0, 3)}.${upright.slice(3)}`) || 0
}

const settled = (type: 'stable' | 'OkStable', prefix: string): WeightTypeTool => {
  const pattern = new RegExp(`^${prefix}(-?)(\\d*)B([A-Za-z])B([A-Za-z])`)
  return {
    test: (text) => text.startsWith(prefix),
    read(text) {
      const [instructStr, sign, digits = '', zero, tare] = pattern.exec(text) ?? []
      if (instructStr === undefined) return undefined
      return {
        type,
        instructStr,
        weight: weightStr2Num(digits, sign),
        zero: zero === 'Z',
        tare: tare === 'T',
      }
    },
  }
}

const plain = (type: 'unstable' | 'tare' | 'OKTare', prefix: string): WeightTypeTool => {
  const pattern = new RegExp(`^${prefix}(-?)(\\d*)`)
  return {
    test: (text) => text.startsWith(prefix),
    read(text) {
      const [instructStr = '', sign, digits = ''] = pattern.exec(text) ?? []
      return { type, instructStr, weight: weightStr2Num(digits, sign) }
    },
  }
}

export const weightTypeTools: Record<WeightType, WeightTypeTool> = {
  stable: settled('stable', 'Wa'),
  unstable: plain('unstable', 'Wn'),
  tare: plain('tare', 'P'),
  OK: { test: (text) => text === 'OK', read: () => ({ type: 'OK' }) },
  OkStable: settled('OkStable', 'OKWa'),
  OKTare: plain('OKTare', 'OKP'),
}

/** The names that the scales advertise. */
export const weightReg = /^BR/

const command = (text: string): ArrayBuffer => new TextEncoder().encode(text).buffer

export const tareBuffer = command('BJ01')
export const zeroBuffer = command('BJ02')

const isTracing = true

/** Follows the talk with the scale on the console. */
export function debug(...details: unknown[]): void {
  // eslint-disable-next-line no-console
  if (isTracing) console.debug(...details)
}

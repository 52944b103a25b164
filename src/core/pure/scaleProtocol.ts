/** A reading of the scale, parsed from one message. Weights are in kilograms. */
export type WeightInfo =
  | { type: 'stable' | 'OkStable'; instructStr: string; weight: number; zero: boolean; tare: boolean }
  | { type: 'unstable' | 'tare' | 'OKTare'; instructStr: string; weight: number }
  | { type: 'OK' }

export type WeightType = WeightInfo['type']

interface WeightTypeTool {
  test(text: string): boolean
  /** Returns undefined if the message is cut off. */
  read(text: string): WeightInfo | undefined
}

/** The scale sends its digits in reverse; the point follows the third digit once they are in order. */
export function weightStr2Num(digits: string, sign = ''): number {
  const upright = [...digits].reverse().join('')
  // An empty scale sometimes sends -0.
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

/** Matches the names under which the scales advertise themselves. */
export const weightReg = /^BR/

const command = (text: string): ArrayBuffer => new TextEncoder().encode(text).buffer

export const tareBuffer = command('BJ01')
export const zeroBuffer = command('BJ02')

const isTracing = true

/** Logs the traffic with the scale to the console. */
export function debug(...details: unknown[]): void {
  // eslint-disable-next-line no-console
  if (isTracing) console.debug(...details)
}

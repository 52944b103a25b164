import { reactive } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import type { CountField, Line } from './family'

interface PadRules {
  /** Completes a line before it can be counted. */
  prepare?(line: Line): unknown
  /** After each key. */
  counted?(line: Line): unknown
  /** The user has gone on to another line, or put the keypad away. */
  left?(): unknown
  /** Those of an assist amount that follows. */
  assistDecimals?: number
  /** There are no other lines to go on to. */
  isSingle?: boolean
}

/** Which amount is being counted on a page: the same record for its keypad and for its lines. */
export function newCountPad(rules: PadRules = {}) {
  const pad = reactive({
    /** The key of the line; empty while the keypad is away. */
    key: '',
    field: 'busFactAmount1' as CountField,
  })

  return Object.assign(pad, {
    rules,
    async open(line: Line, field: CountField = 'busFactAmount1'): Promise<void> {
      await rules.prepare?.(line)
      if (line[field]) line[field] = readNumber(line[field])
      Object.assign(pad, { key: line.uuid, field })
    },
    close(): void {
      pad.key = ''
      rules.left?.()
    },
    /** The field of the line that the keys go into. */
    fieldOf: ({ uuid }: Line): CountField | undefined => (uuid === pad.key ? pad.field : undefined),
  })
}

export type CountPadState = ReturnType<typeof newCountPad>

import { reactive } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import type { CountField, Line } from './family'

interface PadRules {
  /** Completes a line before it is counted. */
  prepare?(line: Line): unknown
  /** Called after each key. */
  counted?(line: Line): unknown
  /** Called before the user moves on from the last line: further ones may be on their way. */
  atEnd?(): unknown
  /** Called when the user moves on to another line or closes the keypad. */
  left?(): unknown
  /** Decimals of an assist amount that is calculated from the count. */
  assistDecimals?: number
  /** True: there is only one line, so the keypad shows no way to the next. */
  isSingle?: boolean
}

/** Which amount is being counted on a page. Its keypad and its lines share this record. */
export function newCountPad(rules: PadRules = {}) {
  const pad = reactive({
    /** The key of the line; empty while the keypad is closed. */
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
    /** Returns the field that is being typed if it belongs to the given line. */
    fieldOf: ({ uuid }: Line): CountField | undefined => (uuid === pad.key ? pad.field : undefined),
  })
}

export type CountPadState = ReturnType<typeof newCountPad>

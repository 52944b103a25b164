import { readNumber } from '@/core/pure/numbers'
import { $qyToast } from '@/ui/messages'
import { joinCode, type CodeRules, type ScannedLine } from '../../scan/codes'
import { assistToRow } from '../figures/assistAmount'

interface PickedLine extends ScannedLine {
  /** 3: the goods were scanned. */
  autoType?: number
  additional?: object | null
}

export type PickRules<Line extends PickedLine> = CodeRules<Line> & Required<Pick<CodeRules<Line>, 'follow'>>

/**
 * For the goods picker: adds the goods of a scanned QR code to the picked line that has them, or returns them
 * as a new line. `follow` updates the line in both cases.
 */
export async function pickScanned<Line extends PickedLine>(
  picked: readonly Line[],
  read: Line,
  rules: PickRules<Line>,
): Promise<Line> {
  const scanned = assistToRow({ ...read, autoType: 3 })
  const held = await joinCode(picked, scanned, rules)
  if (held) return held
  await rules.follow(scanned, scanned)
  if (readNumber(scanned[rules.amount]) > 0) void $qyToast.success('扫码添加品项成功！')
  return scanned
}

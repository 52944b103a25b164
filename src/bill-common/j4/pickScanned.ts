import { readNumber } from '@/core/pure/numbers'
import { $qyToast } from '@/ui/messages'
import { joinCode, type CodeRules, type ScannedLine } from '../scan/codes'
import { assistToRow } from './assistAmount'

interface PickedLine extends ScannedLine {
  /** 3: its goods were scanned. */
  autoType?: number
  additional?: object | null
}

export type PickRules<Line extends PickedLine> = CodeRules<Line> & Required<Pick<CodeRules<Line>, 'follow'>>

/**
 * For the goods picker: puts what a QR code stands for into the picked line that has the goods, or gives it as
 * a new one. `follow` carries the amount through either.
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

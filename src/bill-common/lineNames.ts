import { isLive, type BillLine } from './lines'
import { SECOND, spread, UNIT, type Fields } from './figures'
import type { Contested, MergeRules } from './merge'
import { agree, valueOf } from './versions'

const nameOf = ({ goodsDTO }: BillLine) => goodsDTO?.name ?? '品项'

/** An amount of a line with its unit; the first one is the line's own. */
function amountText(line: BillLine, name: string, isFirst: boolean): string {
  const fields = spread(line as object as Fields)
  const unit = isFirst ? line.unitDTO?.name : (fields.assistUnit ?? fields['additional.assistUnit'])
  return `${Number(fields[name])}${(unit as string | undefined) ?? ''}`
}

/**
 * For a message: the goods of lines, and what was to become of them: the amounts in which they differ from what is
 * `known`. Who reads it can type them again.
 */
export function namesOf<Line extends BillLine>(
  lines: readonly BillLine[],
  { figures }: MergeRules<Line>,
  known: (line: BillLine) => BillLine | undefined,
): string[] {
  const names = lines.map((line) => {
    const isTyped = (name: string) => valueOf(line, name) != null && !agree(name, line, known(line) ?? {})
    const amounts = (figures?.amounts ?? []).filter(isTyped)
    const typed = [...new Set(amounts.map((name) => String(valueOf(line, name))))].join('/')
    const fate = isLive(line) ? typed && typed + (line.unitDTO?.name ?? '') : '删除'
    return `${nameOf(line)} ${fate}`.trimEnd()
  })
  return [...new Set(names)]
}

/** For a message: what others have stored of the same that the user has changed. Not everybody may see prices. */
export function contestedNames<Line extends BillLine>(
  contested: readonly Contested<Line>[],
  { figures }: MergeRules<Line>,
): string[] {
  const [first, ...others] = figures?.amounts ?? []
  const names = contested.map(({ line, fields }) => {
    const second = [...others, ...SECOND].find((name) => fields.includes(name))
    const isCounted = first !== undefined && (fields.includes(first) || fields.includes(UNIT))
    const isPriced = fields.some((name) => figures?.terms?.includes(name))
    const figure = isCounted
      ? amountText(line, first, true)
      : second
        ? amountText(line, second, false)
        : isPriced && '价格'
    return [nameOf(line), figure, fields.includes('memo') && '备注'].filter(Boolean).join(' ')
  })
  return [...new Set(names)]
}

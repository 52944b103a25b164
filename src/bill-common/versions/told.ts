import { isLive, type BillLine } from '../lines'
import { agree } from './compare'
import { rulesOf, SECOND_AMOUNTS, spread, UNIT, type LineFigures } from './figures'
import type { ChangedLine } from './merge'

/**
 * Describes lines in a message, with their changed fields: "土豆 7千克 备注". Not all users may see prices, so their values
 * are shown only if the lines are the user's `own`, and he has typed them: "土豆 金额 35".
 */
export function tellLines(lines: readonly ChangedLine[], figures?: LineFigures, own = false): string[] {
  const { isTerm } = rulesOf(figures)
  const told = lines.map(({ line, fields }) => {
    const says = spread(line)
    const [first, ...others] = figures?.amounts ?? []
    const amountIn = (name: string, unit: unknown) =>
      (says[name] ?? '') === '' ? '' : `${Number(says[name])}${(unit as string | undefined) ?? ''}`
    const amounts = [
      ...(first && (fields.includes(first) || fields.includes(UNIT))
        ? [amountIn(first, line.unitDTO?.name)]
        : []),
      ...[...others, ...SECOND_AMOUNTS]
        .filter((name) => fields.includes(name))
        .map((name) => amountIn(name, says.assistUnit ?? says['additional.assistUnit'])),
    ]
    const [amount] = amounts.filter(Boolean)
    const typed = own ? figures?.typedIn?.(line) : undefined
    const price =
      typed && fields.includes(typed.field)
        ? `${typed.isMoney ? '金额' : '价格'} ${Number(says[typed.field])}`
        : !amount && fields.some(isTerm) && (figures?.termsName ?? '价格')
    const more = [price, fields.includes('memo') && '备注']
    const fate = isLive(line) ? [amount, ...more] : ['删除']
    return [line.goodsDTO?.name ?? '品项', ...fate].filter(Boolean).join(' ')
  })
  // A line can be in the list twice: for its inner lines, and for its own fields.
  return [...new Set(told)].filter((text) => !told.some((other) => other.startsWith(`${text} `)))
}

/** Describes lines whose changes can't be stored, with the user's values, so that they can be typed again. */
export const tellLost = (
  lines: readonly BillLine[],
  known: (line: BillLine) => BillLine | undefined,
  figures?: LineFigures,
): string[] => {
  const changed = lines.map((line) => {
    const [mine, theirs] = [spread(line), spread(known(line) ?? {})]
    return { line, fields: Object.keys(mine).filter((name) => !agree(name, mine, theirs)) }
  })
  return tellLines(changed, figures, true)
}

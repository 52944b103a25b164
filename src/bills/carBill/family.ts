import { billFamilies } from '@/core/pure/billFamilies'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import type { ReadFlags } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import type { LineChanges } from '@/bill-common/lines'
import type { Header, Line, MaterialLine } from './record'
import { outputFigures, readFinished } from './rules'

/** Removes floating-point noise from prices: a change of unit can leave 3.3000000000000003. */
function sentLine<Any extends Line | MaterialLine>({ uuid: _key, ...line }: Any) {
  const prices = line as Pick<MaterialLine, 'price' | 'referencePrice'>
  for (const field of ['price', 'referencePrice'] as const) {
    if (prices[field]) prices[field] = dropNoise(readNumber(prices[field]))
  }
  return line
}

/**
 * Returns the materials that a save adds, deletes and changes. Each goes by its own mark, but all materials of added
 * or deleted finished goods are added or deleted with them.
 */
export function materialChanges(lines: readonly Line[]) {
  const marked = (mark: MaterialLine['changeType']) => {
    const found = lines.flatMap(({ changeType, bomDetail }) => {
      const whole = changeType === 'add' || changeType === 'del' ? changeType : undefined
      return (bomDetail ?? []).filter((material) => (whole ?? material.changeType) === mark)
    })
    return found.length ? found.map(sentLine) : null
  }
  return { bomDetailAdd: marked('add'), bomDetailDel: marked('del'), bomDetailMdf: marked('edit') }
}

/** Renames the lists of finished goods for the request, which expects changed lines with all their fields. */
function sentContent({
  detailAdd,
  detailMdf,
  detailDel,
  details: _none,
  ...content
}: Partial<LineChanges<Line>> & { details?: unknown }): object {
  const sent = (lines: readonly Line[] | null = null) =>
    lines?.length
      ? lines.map((line) => ({ ...sentLine(line), bomDetail: line.bomDetail?.map(sentLine) }))
      : null
  return {
    ...content,
    finishDetailAdd: sent(detailAdd),
    finishDetailDel: sent(detailDel),
    finishDetailMdf: sent(detailMdf),
  }
}

const usual = defineJ4Family<Header, Line, 'carBill'>({
  ...billFamilies.carBill,
  answerKey: 'carBills',
  user: 'path',
  userOf: { weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both', delete: 'both' },
  sentFields: (_header, lines) => materialChanges(lines),
  sentContent: (content) => ({ ...sentContent(content), finishDetail: [] }),
  innerLines: 'bomDetail',
  figures: outputFigures,
})

/** Processing bills: goods made from materials. */
export const carBill = {
  ...usual,
  read: (id: string, flags?: ReadFlags) =>
    usual.requests.read(id, flags).then((bill) => {
      const { finishDetail, ...header } = bill as Header & { finishDetail?: Line[] }
      const isAudited = header.billState === 1
      return { ...header, details: (finishDetail ?? []).map((line) => readFinished(line, isAudited)) }
    }),
  requests: {
    ...usual.requests,
    create: (content: object) => usual.requests.create(sentContent(content)),
    save: usual.requests.operation('modifyBill'),
  },
}

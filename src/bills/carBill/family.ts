import { billFamilies } from '@/core/pure/billFamilies'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import type { ReadFlags } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import type { LineChanges } from '@/bill-common/lines'
import { isClosed, type Header, type Line, type MaterialLine } from './record'
import { outputFigures, readFinished } from './rules'

/** Other units leave prices that no decimal number writes down. */
function sentLine<Any extends Line | MaterialLine>({ uuid: _key, ...line }: Any) {
  const prices = line as Pick<MaterialLine, 'price' | 'referencePrice'>
  for (const field of ['price', 'referencePrice'] as const) {
    if (prices[field]) prices[field] = dropNoise(readNumber(prices[field]))
  }
  return line
}

/**
 * The materials that a save adds, deletes and changes. They go by their own marks, except under finished
 * goods that are themselves added or removed.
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

/** Finished goods travel whole, under names of their own. */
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
  // Whoever may add a bill fills it in, also without the right to save stored ones.
  isEditable: (header): boolean => !header.id || !isClosed(header),
  sentFields: (_header, lines) => materialChanges(lines),
  contentOf: (content) => ({ ...sentContent(content), finishDetail: [] }),
  innerLines: 'bomDetail',
  figures: outputFigures,
})

/** Goods that were made of materials. */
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
    save: usual.requests.order('modifyBill'),
  },
}

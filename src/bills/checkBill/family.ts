import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { roundLine, startCounts } from './counting'
import { can, type CheckHeader, type CheckLine } from './record'

const isEditable = (header: CheckHeader): boolean =>
  header.billState !== 1 && isWeighingFree(header) && can('save')

/** What a warehouse of a store holds, counted against its books. */
export const stockTaking = defineJ4Family<CheckHeader, CheckLine>({
  ...billFamilies.checkBill,
  rights: 'shopCheckBill',
  resource: 'checkbills',
  answerKey: 'checkBills',
  user: 'path',
  userOf: { addItemsToDetail: 'both', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  isEditable,
  prepareLine(line, header) {
    roundLine(line)
    if (isEditable(header)) startCounts(line, header)
  },
  keptLists: ['billBom'],
  // The server wants lists for all changed lines but the removed ones.
  contentOf: ({ detailAdd, detailMdf, ...content }) => ({
    ...content,
    detailAdd: detailAdd ?? [],
    detailMdf: detailMdf ?? [],
  }),
})

import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { billIn, type ReadFlags } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import type { BillLine } from '@/bill-common/lines'
import { $qyHttp, shopUrl } from '@/server'
import { isProcessed, type Header } from './record'

type LineField = 'details' | 'detailAdd' | 'detailMdf' | 'detailDel' | 'accountDTO'

/** Removes the lists of lines and the user from the request: a sample has no lines. */
const withoutLines = ({
  details: _lines,
  detailAdd: _added,
  detailMdf: _edited,
  detailDel: _removed,
  accountDTO: _user,
  ...sample
}: object & Partial<Record<LineField, unknown>>) => sample

const usual = defineJ4Family<Header, BillLine, 'foodSamplBill'>({
  ...billFamilies.foodSamples,
  answerKey: 'foodSamples',
  user: 'path',
  userOf: { delete: 'both' },
  dateField: 'foodDate',
  isStorable: (sample) => !isProcessed(sample),
  sentContent: withoutLines,
})

const listUrl = () => shopUrl(`/foodsampls/users/${store.loginer.loginerId}`)

export const foodSamples = {
  ...usual,

  /** Processing a sample stores it, too. */
  isEditable: (sample: Header): boolean =>
    usual.isEditable(sample) || (usual.isStorable(sample) && usual.can('process')),

  /** The server has no request for a single sample; the list finds it by id. */
  read: (billId: string, flags?: ReadFlags) =>
    $qyHttp
      .requestPost<{ foodSamples?: Header[] }>({ url: listUrl(), data: { billId }, reads: true, ...flags })
      .then(({ foodSamples }) => billIn(foodSamples, flags)),

  requests: {
    ...usual.requests,
    create: (sample: object) =>
      $qyHttp
        .requestPost<{ foodSamples?: Header[] }>({
          url: listUrl(),
          query: { m: 'addBill' },
          data: withoutLines(sample),
        })
        .then(({ foodSamples = [] }) => ({ storeBills: foodSamples })),
    process: usual.requests.operation('editAndProcess'),
    cancelProcessing: usual.requests.operation('cancelProcess'),
  },
}

import { userUrl } from '@/server'
import { showConfirm } from '@/ui/messages'
import { choiceRow } from '../../bill-list/filterRows'
import type { Named } from '../../family'
import { findEntries } from '../../findEntries'
import type { Choice } from '@/ui/popups/choices'
import { auditTab, auditTicked, entryRow, recheckTab, type J4Form } from '../j4List'
import { findBuyers, findSellers, type InquiryHeader } from './inquiryHeader'

export interface ListedInquiry extends InquiryHeader {
  id: string
  checked?: boolean
}

/** The tabs for the audit and the second check, under the names that the list's requests use. */
export const inquiryTabs = (audit: string, recheck: string) => [
  { ...auditTab, body: ({ id }: Choice) => ({ [audit]: id }) },
  { ...recheckTab, body: ({ id }: Choice) => ({ [recheck]: id }) },
]

export const buyerRow = (field: string) => entryRow('买方', field, '买方检索', { find: findBuyers })

export const sellerRow = (field: string) =>
  entryRow('卖方', field, '卖方检索', {
    find: (keyword, _form, paging) => findSellers(keyword, { paged: true, ...paging }),
  })

/** The filter rows for a big class of goods, and for a small class in it. */
export function classRows(big: string, small: string) {
  const row = (label: string, field: string, bigOrSmall: string, after?: (form: J4Form) => unknown) =>
    entryRow(label, field, `${label}检索`, {
      after,
      find: (keyword, form, paging) =>
        findEntries<Named>('goodsTypes', userUrl('/goodTypes/report'), {
          keyword,
          bigOrSmall,
          ...(bigOrSmall === '2' && { goodsBigType: form[big]?.id }),
          ...paging,
        }),
    })
  return [row('品项大类', big, '1', (form) => (form[small] = undefined)), row('品项小类', small, '2')]
}

const ediStates = ['未发送', '已发送', '已同意', '已确认']

/** The filter row for the exchange with suppliers. `last`: how many of the usual states these bills have. */
export const ediRow = (more: readonly Choice[] = [], last = ediStates.length) =>
  choiceRow<J4Form>({
    label: 'EDI状态',
    field: 'ediInteractionFlag',
    title: 'EDI状态',
    choices: () => [...ediStates.slice(0, last).map((name, id) => ({ id: String(id), name })), ...more],
  })

export const yesNoRow = (label: string, field: string) =>
  choiceRow<J4Form>({
    label,
    field,
    title: `${label}检索`,
    choices: () => [
      { id: '0', name: '否' },
      { id: '1', name: '是' },
    ],
  })

/** The server's answer has a message about each bill, so it stays on the screen until the user has read it. */
export const auditInquiries = (family: Parameters<typeof auditTicked>[0]) =>
  auditTicked<ListedInquiry>(family, { reloadsRefused: true, tell: (message) => showConfirm({ message }) })

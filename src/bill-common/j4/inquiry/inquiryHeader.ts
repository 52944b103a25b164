import { store } from '@/core/state/store'
import { callApi, userUrl } from '@/server'
import type { Named } from '../../family'
import { findEntries } from '../../findEntries'
import type { BillLine } from '../../lines'
import { tickEntries, type LookupPaging } from '@/ui/popups/lookUp'
import { dateRow, dayText, lookupRow, show, timeText, type Row, type ShowRow } from '@/ui/rows/rows'
import type { BillEditor } from '../../useBillEditor'
import { approvalTurnLabel, isAtStage, stateLabels, type J4Header } from '../j4Header'
import { nextPeriod } from '../lookups'

// Quotations and the price comparisons made from them share their header.

export interface InquiryHeader extends J4Header {
  code?: string
  quotationName?: string
  quotationDate?: number
  /** An empty text until the user chooses a date. */
  validDateBegin?: number | ''
  validDateEnd?: number | ''
  buyer?: Named[]
  buyerNum?: number
  seller?: Named[]
  sellerNum?: number
  memo?: string
  /** 1: audited. */
  planState?: number
  /** Whether the bill has passed the second check. */
  reChecked?: boolean
  /** State at the supplier: "0" not sent, "1" sent, "2" agreed, "3" confirmed, "9" returned. */
  ediInteractionFlag?: string | number
  employeeDTO?: Named
  createDate?: number
  checkEmployeeDTO?: Named
  recheckEmpDTO?: Named
  recheckDate?: number
  sumCount?: number
}

export const isUnaudited = ({ planState }: InquiryHeader): boolean => planState === 0

/** For `isStorable`: whether the bill is neither audited nor in its approval. */
export const isUnsubmitted = (header: InquiryHeader): boolean =>
  isUnaudited(header) && isAtStage(header, '-3', '-1', '0')

export const isSent = ({ ediInteractionFlag }: InquiryHeader, ...states: string[]): boolean =>
  states.includes(String(ediInteractionFlag))

type FindPartners = (keyword: string | null, form: unknown, paging: LookupPaging) => Promise<Named[]>

export const findBuyers: FindPartners = (keyword, _form, paging) =>
  callApi<{ shops?: Named[] }>('j4common.queryShopListByEmpId', { data: { keyword, ...paging } }).then(
    ({ shops = [] }) => shops,
  )

export const findSellers = (searchText: string | null, paging: object): Promise<Named[]> =>
  callApi<{ suppliers?: Named[] }>('j4common.getSuppliers', store.loginer.loginerShopId, {
    data: { searchText, ...paging },
  }).then(({ suppliers = [] }) => suppliers)

/** The row for buyers or sellers. Where they can't be changed, it lists those of the bill on a single page. */
function partnersRow(
  label: string,
  field: 'buyer' | 'seller',
  isOpen: () => boolean,
  find: FindPartners,
): ShowRow<InquiryHeader> {
  return {
    ...show<InquiryHeader>(label, (header) => header[`${field}Num`]),
    alwaysOn: true,
    async tap(header) {
      const held = header[field] ?? []
      const disabled = !isOpen()
      const chosen = await tickEntries<Named>(
        {
          title: `请选择${label}`,
          find: (keyword, paging) =>
            disabled
              ? Promise.resolve(paging.start ? [] : held)
              : find(keyword, header, paging).then(
                  (found) => found,
                  () => [],
                ),
        },
        held,
        { disabled },
      )
      if (chosen.length) Object.assign(header, { [field]: chosen, [`${field}Num`]: chosen.length })
    },
  }
}

type Day = 'validDateBegin' | 'validDateEnd'

/** The row for one end of the validity. While it is empty, the date picker opens at the other end, if that is set. */
const dayRow = (label: string, field: Day, other: Day): ShowRow<InquiryHeader> => ({
  ...dateRow<InquiryHeader>({
    ...{ label, field, type: 'date' },
    start: ({ [other]: day, quotationDate }) => day || quotationDate,
  }),
  text: ({ [field]: day }) => dayText(day),
})

interface HeaderRows {
  dateLabel: string
  billType: number
  /** Whether buyers and sellers can be chosen. */
  choosesPartners: () => boolean
}

export const inquiryRows = ({ dateLabel, billType, choosesPartners }: HeaderRows): Row<InquiryHeader>[] => [
  { kind: 'text', label: '名称', field: 'quotationName', maxlength: 250, placeholder: '请输入名称' },
  dateRow({ label: dateLabel, field: 'quotationDate' }),
  partnersRow('买方', 'buyer', choosesPartners, findBuyers),
  partnersRow('卖方', 'seller', choosesPartners, (keyword, _form, paging) => findSellers(keyword, paging)),
  dayRow('开始日期', 'validDateBegin', 'validDateEnd'),
  dayRow('结束日期', 'validDateEnd', 'validDateBegin'),
  lookupRow<InquiryHeader, Named>({
    label: '单据类型',
    field: 'businessTypeDTO',
    title: '单据类型检索',
    clearable: true,
    find: (keyword) =>
      findEntries('businessTypes', userUrl('/businessTypes'), { billType: String(billType), keyword }),
  }),
  { kind: 'text', label: '整单备注', field: 'memo', placeholder: '请输入整单备注' },
]

/** The rows for the people who made, audited and checked the bill. */
export const inquiryMakerRows: Row<InquiryHeader>[] = [
  show('制单人', ({ employeeDTO }) => employeeDTO?.name),
  show('制单日期', ({ createDate }) => timeText(createDate)),
  show('审核人', ({ checkEmployeeDTO }) => checkEmployeeDTO?.name),
  show('审核日期', ({ checkDate }) => timeText(checkDate)),
  show('复审人', ({ recheckEmpDTO }) => recheckEmpDTO?.name),
  show('复审日期', ({ recheckDate }) => timeText(recheckDate)),
]

/** Returns the state labels at the top of a bill. The audit's label comes last, at the edge. */
export function inquiryLabels(
  bill: Pick<BillEditor<InquiryHeader, BillLine>, 'header' | 'needsApproval' | 'family'>,
): (string | undefined)[] {
  const { header, needsApproval, family } = bill
  const [audit, , progress] = stateLabels({
    header: { ...header, billState: header.planState },
    needsApproval,
    family,
  })
  return [progress, approvalTurnLabel(bill), audit]
}

const isOfOrganisation = () => ['0', '1'].includes(store.loginer.loginerOrganType)

/** Returns the user's store or centre, in whose name a new inquiry is made. */
export function ownOrganisation(): Pick<InquiryHeader, 'shopDTO'> {
  const { loginerShopId: id, loginerShopName: name } = store.loginer
  return isOfOrganisation() ? { shopDTO: { id, name } } : {}
}

/** Returns the first day of the next period, where stores work in periods. */
export const periodStart = async (): Promise<number | undefined> =>
  isOfOrganisation() && store.systemParams.sysShopInWorkDate === 2 ? nextPeriod() : undefined

import {
  amountRows,
  supplierRows,
  type DispatchLine,
  type GoodsSupplier,
  type SecondAmount,
} from '@/bill-common/dispatch/dispatchLine'
import type { OrderAnswer } from '@/bill-common/dispatch/giveOrder'
import { sentWhole } from '@/bill-common/dispatch/useDispatchLines'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { entryRow, type J4Form } from '@/bill-common/j4/j4List'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { rightsOf } from '@/bill-common/rightsOf'
import type { ShowRow } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { callApi, $qyHttp, shopUrl, userUrl } from '@/server'
import { Stopped, showAlert } from '@/ui/messages'

export const { can } = rightsOf('stockApplySend')

/** Goods that a warehouse has requested on a requisition. */
export interface ApplySendLine extends DispatchLine {
  billId?: string
  sysbillCode?: string
  houseDTO?: Named | null
  shopDTO?: Named | null
  kcAmount?: number
  waitAssistAmount?: number
  memo?: string
  packingDTO?: object | null
}

export const secondAmount: SecondAmount<ApplySendLine> = {
  field: 'waitAssistAmount',
  rulesOf: ({ goodsDTO }) => goodsDTO,
}

interface CellRules {
  chooseSupplier: (line: ApplySendLine) => unknown
  keep: (line: ApplySendLine) => void
}

export const applyCell = ({ chooseSupplier, keep }: CellRules): CellDefinition<ApplySendLine> => ({
  title: ({ houseDTO }) => houseDTO?.name ?? '',
  rows: [
    { label: '品项编号：', text: ({ goodsDTO }) => goodsDTO?.code },
    { label: '品项名称：', text: ({ goodsDTO }) => goodsDTO?.name },
    { label: '品项规格：', text: ({ goodsDTO }) => goodsDTO?.spec },
    ...supplierRows<ApplySendLine>(() => can('modifySupplier'), chooseSupplier),
    { label: '单价：', text: ({ priceWithTax }) => priceWithTax },
    { label: '申请数量：', text: ({ busUnitAmount }) => busUnitAmount },
    {
      label: '库存数：',
      field: 'kcAmount',
      locked: () => true,
      tone: ({ kcAmount = 0, busUnitAmount = 0 }) => (kcAmount < busUnitAmount ? 'danger' : undefined),
    },
    ...amountRows(secondAmount, '申请分派辅助数量：'),
    { label: '单据号：', text: ({ sysbillCode }) => sysbillCode },
    { label: '备注：', text: ({ memo }) => memo },
  ],
  leave: (line, _field, before) => before && keep(line),
})

/** Finds the suppliers that have all goods of the given lines. */
export const findSuppliers = (
  lines: readonly ApplySendLine[],
  keyword: string | null,
): Promise<GoodsSupplier[]> =>
  findEntries('suppliers', shopUrl(`/stockApplies/${store.loginer.loginerId}`), {
    m: 'getGoodsSupplier',
    sendGoodsId: lines.map(({ goodsDTO }) => goodsDTO?.id).join(','),
    shopId: lines[0]?.shopDTO?.id,
    detailId: lines[0]?.id,
    keyword: keyword ?? '',
  })

/** Ends the action if lines have no supplier, and names them. */
export async function needSuppliers(lines: readonly ApplySendLine[], action: string): Promise<void> {
  const missing = lines.filter(({ supplierDTO }) => !supplierDTO?.id)
  if (!missing.length) return
  const names = missing.map(({ goodsDTO, houseDTO }) => `品项:${goodsDTO?.name}与仓库:${houseDTO?.name}，`)
  await showAlert({ message: `${names.join('')} 无有效供货商, ${action}失败！` })
  throw new Stopped()
}

/** Tells the server to save or dispatch lines. The operation `saveRigthSend` is misspelt on the server. */
export const sendLines = (
  m: 'saveRigthSend' | 'assignRight' | 'noAssignRight',
  lines: readonly ApplySendLine[],
) =>
  $qyHttp.requestPut<OrderAnswer>({
    url: shopUrl(`/stockApplies/users/${store.loginer.loginerId}`),
    query: { m },
    data: { details: lines.length ? sentWhole(lines) : null },
  })

const findReported = (key: string, path: string, data: object) => findEntries<Named>(key, userUrl(path), data)

const pageRow = (
  label: string,
  field: string,
  find: (data: object, form: J4Form) => Promise<Named[]>,
  more: object = {},
) =>
  entryRow(label, field, `${label}检索`, {
    find: (keyword, form, paging: LookupPaging) => find({ ...paging, paged: true, keyword }, form),
    ...more,
  })

export const filterRows: ShowRow<J4Form>[] = [
  pageRow('仓库', 'houseId', (data) => findReported('shops', '/houses', { m: 'getAllHouses', ...data })),
  entryRow('供货商', 'supplierId', '供货商检索', {
    find: (keyword) =>
      callApi<{ suppliers?: Named[] }>('j4common.getSupplierListByKeywordOfselAll', {
        data: { selAll: 'on', keyword },
      }).then(({ suppliers = [] }) => suppliers),
  }),
  pageRow('品项', 'goodsId', (data) => findReported('goods', '/goods', data)),
  pageRow(
    '品项大类',
    'goodsBigTypeId',
    (data) => findReported('goodsTypes', '/goodTypes/report', { bigOrSmall: 1, ...data }),
    { takesAgain: true, after: (form: J4Form) => (form.goodsSmallTypeId = undefined) },
  ),
  pageRow(
    '品项小类',
    'goodsSmallTypeId',
    (data, { goodsBigTypeId }) =>
      findReported('goodsTypes', '/goodTypes/report', {
        bigOrSmall: 2,
        goodsBigType: goodsBigTypeId?.id,
        ...data,
      }),
    { refusal: ({ goodsBigTypeId }: J4Form) => !goodsBigTypeId?.id && '请先选择品项大类!' },
  ),
  pageRow('品项类别', 'goodsStyleId', (data) => findReported('goodsStyle', '/goodsStyle/report', data)),
]

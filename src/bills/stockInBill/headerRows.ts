import { store } from '@/core/state/store'
import { clearAfter, runSteps } from '@/bill-common/actions'
import { editAttachments } from '@/bill-common/attachments/attachments'
import { approvalTurnLabel } from '@/bill-common/j4/j4Header'
import { findPurchasers, findShops, nextPeriod } from '@/bill-common/j4/lookups'
import { makerRows, manualCodeRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { $qyToast, runAction, showConfirm, type Stopped } from '@/ui/messages'
import {
  autoTypes,
  dateLabel,
  isClosed,
  isFromOrderingSystem,
  issueStates,
  type Bill,
  type Header,
} from './record'
import { findBusinessTypes, findSuppliers } from './requests'
import { refreshPrices } from './steps'

const isStoreUser = () => store.loginer.loginerOrganType === '0'

const needsShop = ({ shopDTO }: Header) => !shopDTO?.id && '请选择入库机构！'

/** Dates a bill at the beginning of the next accounting period, if the server's parameter says so. */
export async function dateByPeriod(header: Header): Promise<void> {
  if (store.systemParams.sysShopInWorkDate !== 2) return
  header.businessDate = (await nextPeriod(header.shopDTO?.id)) ?? header.businessDate
}

const mayChangeDate = ({ id, autoType }: Header) =>
  !id || store.systemParams.sysShopInWorkDate === 0 || autoType === 1

function shopRow(bill: Bill): ShowRow<Header> {
  const row = lookupRow<Header>({
    label: '入库机构',
    field: 'shopDTO',
    title: '请选择门店',
    disabled: isFromOrderingSystem,
    find: findShops,
    before: clearAfter(bill, 'shopDTO', '更换入库机构清空供货商和明细,是否继续?'),
    after(header) {
      Object.assign(header, { supplierDTO: {}, stockEmpDTO: {} })
      void runAction(() => dateByPeriod(header))
    },
  })
  return { ...row, tap: (header) => isStoreUser() || row.tap?.(header) }
}

/** The supplier. When it changes, the user may keep the lines; on a stored bill they get the new supplier's prices. */
function supplierRow(bill: Bill): ShowRow<Header> {
  let keepsLines = false

  async function askAboutLines(): Promise<void> {
    keepsLines = false
    if (bill.hasLines()) {
      const question = {
        message: '修改供货商是否清空明细？',
        confirmButtonText: '清空',
        cancelButtonText: '不清空',
      }
      await showConfirm(question).catch((declined: Stopped) => {
        // The back key closes the question without answering it.
        if (declined.byBackKey) throw declined
        keepsLines = true
      })
    }
    if (!keepsLines) bill.clearLines()
  }

  bill.linesDependOn('supplierDTO')
  return lookupRow({
    label: '供货商',
    field: 'supplierDTO',
    title: '请选择供货商',
    disabled: isFromOrderingSystem,
    refusal: needsShop,
    find: (keyword, { shopDTO }) => findSuppliers(keyword, shopDTO?.id),
    before: askAboutLines,
    after: () => void (keepsLines && bill.id && runAction(() => runSteps(bill, refreshPrices))),
  })
}

function businessDateRow(): ShowRow<Header> {
  const row = dateRow<Header>({ label: dateLabel(), field: 'businessDate' })
  return {
    ...row,
    isPlain: (header) => !mayChangeDate(header),
    tap: (header) => (mayChangeDate(header) ? row.tap?.(header) : $qyToast.top('当前没有修改业务日期权限!')),
  }
}

/** The rows of the header card. Rows about approval appear only on bills that need one. */
export function headerTabs(bill: Bill): RowTab<Header>[] {
  const ofApproval = (
    label: string,
    text: (header: Header) => unknown,
    shown: (header: Header) => boolean = () => true,
  ) => ({
    ...show(label, text),
    shown: (header: Header) => Boolean(bill.needsApproval) && shown(header),
  })

  return [
    {
      name: '表头',
      rows: [
        shopRow(bill),
        supplierRow(bill),
        businessDateRow(),
        dateRow({ label: '订货日期', field: 'orderDate', disabled: isFromOrderingSystem }),
        dateRow({ label: '到货日期', field: 'arriveDate', disabled: isFromOrderingSystem }),
        lookupRow({
          label: '单据类型',
          field: 'businessTypeDTO',
          title: '单据类型检索',
          clearable: true,
          find: findBusinessTypes,
        }),
        manualCodeRow,
        { kind: 'text', label: '整单备注', field: 'billMemo', placeholder: '请输入整单备注' },
      ],
    },
    {
      name: '更多',
      rows: [
        lookupRow({
          label: '采购人',
          field: 'stockEmpDTO',
          title: '采购人检索',
          clearable: true,
          disabled: isFromOrderingSystem,
          refusal: needsShop,
          find: (keyword, { shopDTO }) => findPurchasers(keyword, shopDTO?.id),
        }),
        ...makerRows,
        show('生成方式', ({ autoType }) => autoTypes[autoType ?? -1]),
        ofApproval('当前审批角色', ({ progressRoleName }) => progressRoleName),
        ofApproval(
          '审批流程',
          ({ progressEmpsName }) => progressEmpsName,
          ({ billState }) => billState === 1,
        ),
        {
          ...show('上传附件', () => ''),
          shown: ({ id }) => Boolean(id),
          alwaysOn: true,
          tap: (header) => editAttachments(bill.id, isClosed(header)),
        },
        ofApproval(
          '拒绝原因',
          ({ refuseReason }) => refuseReason,
          ({ refuseReason }) => Boolean(refuseReason),
        ),
      ],
    },
  ]
}

/** The state labels at the top of the bill. */
export function stockInLabels(bill: Bill): (string | undefined)[] {
  const { billState, receiveState = -1, weightState } = bill.header
  return [
    ['未审核', '已审核'][billState ?? -1],
    approvalTurnLabel(bill),
    store.systemParams.sysStockInShowReceiveState ? issueStates[receiveState] : undefined,
    weightState === 1 ? '待称重' : undefined,
  ]
}

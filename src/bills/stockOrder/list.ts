import { billFamilies } from '@/core/pure/billFamilies'
import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BatchAction, BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition } from '@/bill-common/editions'
import { batchQuestion } from '@/bill-common/j4/freeGoods'
import {
  approvalRows,
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { findPurchasers } from '@/bill-common/j4/lookups'
import { supplierFilter } from '@/bill-common/j4/receipts/receiptList'
import { ediTab } from '@/bill-common/j4/orders/supplierOrder'
import { store } from '@/core/state/store'
import { showAlert, showConfirm } from '@/ui/messages'
import { stockOrder } from './family'
import { dateLabel, findOrderTypes, shopLabel } from './headerRows'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  /** `money` is without tax, `taxMoney` with tax. */
  money?: number
  taxMoney?: number
  detailCount?: number
  sumAmount?: number
  houseName?: string
  /** "1": audited, but not passed on yet. */
  checkBackFlag?: string
}

const isAudited = ({ billState }: Listed) => billState === 1

/** Buttons for one customer, which passes audited orders on to its own system and mails them to the suppliers. */
const handingOn = (): BatchAction<Listed>[] => {
  const { loginerId: userId, loginerShopId: shopId } = store.loginer
  return [
    auditTicked<Listed>(stockOrder, {
      text: '推送',
      m: 'pushTolvaData',
      right: 'pushTolvaData',
      query: { userId, shopId },
      question: '是否确认推送?',
      among: (bill) => isAudited(bill) && bill.checkBackFlag === '1',
      missing: '只能推送已审核未推送的数据！',
      tell: (message) => showAlert({ message }),
    }),
    auditTicked<Listed>(stockOrder, {
      text: '发送邮件',
      m: 'batchSendBillToSupplierMail',
      right: 'sendBillToSupplierMail',
      query: { userId, shopId },
      question: '确定发送至供货商邮箱吗?',
      among: isAudited,
      missing: '请选择已审核的单据！',
    }),
  ]
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(stockOrder, {
    tabs: [auditTab, ediTab],
    periods: [businessPeriod(dateLabel())],
    rows: [
      shopRow(shopLabel(), 'shopId', `${shopLabel()}检索`),
      supplierFilter,
      choiceRow<J4Form>({
        label: '采购类型',
        field: 'stockType',
        title: '采购类型检索',
        placeholder: '请选择',
        searches: true,
        choices: () => ['自采', '直配', '外销'].map((name, id) => ({ id, name })),
      }),
      houseRow('仓库', 'houseId', { shop: 'shopId', refusal: '请先选择采购机构!' }),
      goodsRow,
      ...approvalRows(stockOrder),
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findOrderTypes }),
      entryRow('采购人', 'stockEmpId', '采购人检索', {
        clearable: true,
        find: (keyword) => findPurchasers(keyword),
      }),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  showsAudited: 'counted',
  batch: [
    auditTicked(stockOrder, {
      question: batchQuestion({
        resource: billFamilies.stockOrder.resource,
        isOn: () => Boolean(store.systemParams.sysStockOrderPriceIsZeroPrompt),
        message: '存在非赠品价格为0的单据，是否继续审核?',
      }),
      reloadsRefused: true,
      tell: (message) => showConfirm({ message }),
    }),
    ...(inEdition('ED_ALDER') ? handingOn() : []),
  ],
})

import { ask, audit, copy, reload, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import { j4Actions, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isUnaudited } from '@/bill-common/j4/j4Header'
import { ediActions } from '@/bill-common/j4/orders/supplierOrder'
import { savePlan } from '@/bill-common/order-plans/savePlan'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import { checkHeader } from './checks'
import { stockOrder } from './family'
import { BILL_TYPE, type Bill } from './record'

const { requests } = stockOrder

/** Warns before an audit if goods have a price of 0, which is usually a mistake. */
const askToAudit: Step<Bill> = ({ header, lines }) => {
  const isFree = lines.some(
    ({ giftFlag, money, noTaxCostMoney }) =>
      !giftFlag && (money === 0 || (header.stockType === 1 && noTaxCostMoney === 0)),
  )
  const message =
    store.systemParams.sysStockOrderPriceIsZeroPrompt && isFree
      ? '存在非赠品价格为0的品项，是否继续审核?'
      : '确定要审核该单据吗?'
  return showConfirm({ message })
}

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(stockOrder, { reasonMayBeEmpty: true, approversWrite: true })
  const edi = ediActions(stockOrder)
  const rows: ActionRow<Bill>[] = [
    { ...usual.save, type: 'info' },
    usual.remove,
    {
      ...usual.audit,
      type: 'primary',
      steps: [refuseEmpty, askToAudit, refuseEmpty, audit(requests.audit), reload, say('审核成功')],
    },
    usual.unaudit,
    { ...edi.sendOut, type: 'info', right: 'sendbilltosupplieredi' },
    { ...edi.takeBack, type: 'info', right: 'recallbillfromedi' },
    {
      text: '发送邮件',
      type: 'primary',
      right: 'sendBillToSupplierMail',
      shown: ({ billState }) => billState === 1 && inEdition('ED_ALDER'),
      steps: [
        ask('确定发送至供货商邮箱吗?'),
        refuseEmpty,
        send(requests.operation('sendBillToSupplierMail')),
        reload,
        say('单据发送成功!'),
      ],
    },
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
    {
      text: '复制',
      type: 'primary',
      right: 'copy',
      shown: ({ stockType }) => stockType !== 1 && stockType !== 2,
      steps: [ask('确定要复制该单据吗?'), refuseEmpty, copy(requests.copy, { stays: true }), say('复制成功')],
    },
    {
      text: '存为常订品项方案',
      type: 'primary',
      right: 'oftenGoodsPlan',
      shown: isUnaudited,
      decides: false,
      steps: [refuseEmpty, savePlan(stockOrder, BILL_TYPE)],
    },
  ]
  return rows.map((row) => ({ ...row, steps: [checkHeader, ...row.steps] }))
}

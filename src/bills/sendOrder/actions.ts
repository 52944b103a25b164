import { store } from '@/core/state/store'
import { ask, reload, saveFirst, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { evaluateDelivery } from '@/bill-common/evaluation/deliveries'
import { auditPriced } from '@/bill-common/j4/freeGoods'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isAtStage, isOpen, isPastApproval, isWeighingFree } from '@/bill-common/j4/j4Header'
import { quickIssue } from '@/bill-common/j4/receipts/receipt'
import { sendOrder } from './family'
import { lineCell } from './lineRules'
import { returnLines } from './returnLines'
import { can, isOn, type Bill, type Header } from './record'

const { requests } = sendOrder

const evaluateSupplier = evaluateDelivery({ billType: '42', title: '供货商评价' })

/** Opens the supplier's evaluation after an audit, if the server requires one for each delivery. */
const offerEvaluation: Step<Bill> = (bill, run) => {
  if (store.systemParams.sysSupplierEvaluate === 1 && can('evaluate')) return evaluateSupplier(bill, run)
}

const isReported = (header: Header, priceFlag: string) =>
  isOpen(header) &&
  header.ediSendState === 3 &&
  header.ediPriceFlag === priceFlag &&
  isAtStage(header, '-1', '0')

const ediPrice = (word: string, m: string, priceFlag: string): ActionRow<Bill> => ({
  text: `${word}EDI价格`,
  type: 'info',
  right: 'agreeEDIPrice',
  shown: (header) => isReported(header, priceFlag),
  steps: [
    ask(`确定${word}EDI价格吗？`),
    send(requests.operation(m, false)),
    reload,
    say(`${word}EDI价格成功`),
  ],
})

/** The buttons of a stored bill. */
export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(sendOrder, { reasonMayBeEmpty: true, unauditsEmpty: true })

  return [
    {
      ...usual.audit,
      type: 'primary',
      shown: (header, bill) => isOpen(header) && isPastApproval(header, bill),
      steps: [...auditPriced<Bill>(requests.audit, () => isOn('checkPrice')), offerEvaluation],
    },
    usual.unaudit,
    { ...usual.save, steps: [ask('确定要保存该单据吗?'), send(requests.save), reload, say('保存成功')] },
    {
      text: '生成退货单',
      type: 'primary',
      right: 'createRtn',
      shown: (header) => header.billState === 1 && isAtStage(header, '-1', '0'),
      steps: [returnLines],
    },
    onlyIf((header) => isAtStage(header, '-3', '-1', '0'), usual.remove),
    ediPrice('同意', 'ediAgree', '0'),
    ediPrice('拒绝', 'ediReturn', '1'),
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
    quickIssue('shopDirectInBill.quickAccess', lineCell),
    {
      text: '供货商评价',
      type: 'info',
      right: 'evaluate',
      shown: ({ billState }) => billState === 1 && store.systemParams.sysSupplierEvaluate !== 0,
      steps: [evaluateSupplier],
    },
    {
      text: '刷新价格',
      type: 'info',
      right: 'refreshMoney',
      shown: sendOrder.isStorable,
      decides: false,
      steps: [
        refuseEmpty,
        saveFirst(requests.save),
        send(requests.operation('refreshAccounts', false)),
        reload,
        say('刷新价格成功'),
      ],
    },
    ...[usual.submit, usual.withdraw, usual.agree, usual.refuse].map((row) => onlyIf(isWeighingFree, row)),
  ]
}

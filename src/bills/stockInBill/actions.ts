import { store } from '@/core/state/store'
import { ask, audit, look, refreshBehind, reload, say, send, type ActionRow } from '@/bill-common/actions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isAtStage, isOpen, isPastApproval, isWeighingFree } from '@/bill-common/j4/j4Header'
import { auditQuestions, evaluateSupplier, offerEvaluation } from './audit'
import { stockInBill } from './family'
import { issueQuickly } from './quickIssue'
import { isFromOrderingSystem, type Bill, type Header } from './record'
import { checkContent, refreshPrices, saveAtOnce } from './steps'

const { requests } = stockInBill

const isMadeHere = (header: Header) => !isFromOrderingSystem(header)

const hasEdiPrice = (header: Header) =>
  isOpen(header) &&
  header.ediSendState === 3 &&
  [0, 2].includes(header.stockType ?? -1) &&
  isAtStage(header, '-1', '0')

/** The buttons of a stored bill. */
export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(stockInBill, { checkContent, reasonMayBeEmpty: true, unauditsEmpty: true })

  return [
    onlyIf(isMadeHere, usual.remove),
    { ...usual.save, type: 'info', steps: [ask('确定要保存该单据吗?'), checkContent, ...saveAtOnce] },
    {
      ...usual.audit,
      type: 'primary',
      shown: (header, bill) => isOpen(header) && isPastApproval(header, bill),
      steps: [
        checkContent,
        ...auditQuestions,
        checkContent,
        audit(requests.audit),
        reload,
        say('审核成功'),
        offerEvaluation,
      ],
    },
    {
      ...usual.unaudit,
      shown: (header) => header.billState === 1 && header.billReState === 0 && isWeighingFree(header),
    },
    { ...usual.recheck, type: 'primary' },
    usual.unRecheck,
    {
      text: '同意EDI价格',
      type: 'info',
      right: 'agree',
      shown: (header) => hasEdiPrice(header) && header.ediPriceFlag === '0',
      steps: [
        ask('确定同意EDI价格吗？'),
        send(requests.operation('ediAgree', false)),
        reload,
        say('同意EDI价格成功'),
      ],
    },
    {
      text: '拒绝EDI价格',
      type: 'info',
      right: 'agree',
      shown: (header) => hasEdiPrice(header) && header.ediPriceFlag === '1',
      steps: [
        ask('确定拒绝EDI价格吗？'),
        send(requests.operation('ediReturn', false)),
        reload,
        say('拒绝EDI价格成功'),
      ],
    },
    onlyIf(isMadeHere, usual.weigh),
    usual.unweigh,
    usual.endWeighing,
    {
      text: '快速领用',
      type: 'info',
      right: 'quickAccess',
      shown: ({ billState, stockType }) => billState === 1 && stockType === 0,
      steps: [look, issueQuickly, refreshBehind],
    },
    {
      text: '供货商评价',
      type: 'info',
      right: 'evaluate',
      shown: ({ billState, stockType }) =>
        billState === 1 && stockType !== 2 && store.systemParams.sysSupplierEvaluate !== 0,
      steps: [evaluateSupplier],
    },
    {
      text: '刷新价格',
      type: 'info',
      right: 'refreshMoney',
      shown: (header) => stockInBill.isStorable(header) && ![10, 21].includes(header.autoType ?? 1),
      decides: false,
      steps: refreshPrices,
    },
    ...[usual.submit, usual.withdraw, usual.agree, usual.refuse].map((row) => onlyIf(isWeighingFree, row)),
  ]
}

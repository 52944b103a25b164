import { store } from '@/core/state/store'
import { ask, audit, needLines, reload, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { evaluateDelivery } from '@/bill-common/evaluation/deliveries'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isOpen, isWeighingFree } from '@/bill-common/j4/j4Header'
import { quickIssue } from '@/bill-common/j4/receipts/receipt'
import { refuse } from '@/bill-common/refuse'
import { $qyToast } from '@/ui/messages'
import { unifyOrder } from './family'
import { lineCell } from './lineRules'
import { can, isFromReturn, type Bill, type Header } from './record'
import { alwaysMerges, type ReceivingMode } from './useReceivingMode'

const { requests } = unifyOrder
const usual = j4Actions(unifyOrder, { unauditsEmpty: true })

const needSomeLines = needLines(() => $qyToast.fail('单据明细不能为空！'))

export const saveAtOnce: Step<Bill>[] = [needSomeLines, send(requests.save), reload, say('保存成功')]

const evaluateCentre = evaluateDelivery({ billType: '33', title: '配送中心评价', ofCentre: true })

const canBeScored = ({ houseDTO }: Header) => houseDTO?.evaluateFlag === '1'

/** Opens the centre's evaluation after an audit, if the server requires one for each delivery. */
const offerEvaluation: Step<Bill> = (bill, run) => {
  const isWanted = store.systemParams.sysShopEvaluate === 1 && can('evaluate')
  if (isWanted && canBeScored(bill.header)) return evaluateCentre(bill, run)
}

const refuseReturned: Step<Bill> = ({ header }) =>
  isFromReturn(header) && refuse('单据是差异反库生成的入库单，不允许称重', 'fail')

/** The buttons of a stored bill. `mode` is a function, because the receiving mode is created after the bill. */
export function actions(mode: () => ReceivingMode): ActionRow<Bill>[] {
  const modeButton = (text: string, merged: boolean): ActionRow<Bill> => ({
    text,
    type: 'primary',
    right: 'switchToBatchMode',
    shown: (header) =>
      mode().isMerged() === merged &&
      header.houseDTO?.editInHouse === '0' &&
      isWeighingFree(header) &&
      !alwaysMerges(),
    steps: [() => mode().toggle()],
  })

  return [
    {
      ...usual.audit,
      shown: isOpen,
      steps: [
        ask('确定要审核该单据吗?'),
        needSomeLines,
        audit(requests.audit),
        reload,
        say('审核成功'),
        offerEvaluation,
      ],
    },
    {
      ...usual.unaudit,
      shown: (header) => header.billState === 1 && !isFromReturn(header) && isWeighingFree(header),
    },
    { ...usual.save, steps: [ask('确定要保存该单据吗?'), ...saveAtOnce] },
    { ...usual.weigh, shown: isOpen, steps: [refuseReturned, ...usual.weigh.steps] },
    usual.unweigh,
    usual.endWeighing,
    onlyIf(
      () => !mode().isMerged(),
      quickIssue('distributioninbills.quickAccess', (bill) => lineCell(bill, mode())),
    ),
    {
      text: '供货商评价',
      type: 'info',
      right: 'evaluate',
      shown: (header) => header.billState === 1 && canBeScored(header),
      steps: [evaluateCentre],
    },
    modeButton('合批模式', false),
    modeButton('分批模式', true),
  ]
}

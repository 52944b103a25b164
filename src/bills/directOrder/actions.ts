import { ask, reload, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { auditPriced } from '@/bill-common/j4/freeGoods'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { quickIssue } from '@/bill-common/j4/receipts/receipt'
import { directOrder } from './family'
import { lineCell } from './lineRules'
import { isOn, type Bill } from './record'

const { requests } = directOrder
const usual = j4Actions(directOrder)

export const saveAtOnce: Step<Bill>[] = [send(requests.save), reload, say('保存成功')]

export const actions: ActionRow<Bill>[] = [
  {
    ...usual.unaudit,
    text: '反审单据',
    shown: (header) => header.billState === 1 && isWeighingFree(header),
    steps: [ask('确定要反审该单据吗?'), send(requests.unaudit), say('反审成功'), reload],
  },
  {
    ...usual.audit,
    text: '审核单据',
    steps: auditPriced(requests.audit, () => isOn('checkPrice')),
  },
  { ...usual.save, text: '保存单据', steps: [ask('确定要保存该单据吗?'), ...saveAtOnce] },
  usual.weigh,
  usual.unweigh,
  usual.endWeighing,
  quickIssue('shopStraightInBill.quickAccess', lineCell),
]

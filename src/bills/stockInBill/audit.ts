import { setDate } from '@/core/pure/dates'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { evaluateDelivery } from '@/bill-common/evaluation/deliveries'
import { askToAudit } from '@/bill-common/j4/freeGoods'
import type { Step } from '@/bill-common/actions'
import { showConfirm } from '@/ui/messages'
import { can, type Bill, type Line } from './record'

const MINUTE = 60_000

/** Asks about goods received late. Rule "1" lets every user continue, "2" only those with the right to force it. */
export async function askAboutDelay(rule: unknown): Promise<void> {
  const late = `入库时间超过${store.systemParams.sysWorkDateCheckDay}天`
  if (Number(rule) === 1) await showConfirm({ message: `${late}，确认是否入库?` })
  if (Number(rule) === 2) {
    await showConfirm({
      message: `${late}，如需入库请联系管理人员`,
      confirmButtonText: '强制入库',
      showConfirmButton: $qySysAuth('shopStockInBill.stockInBillForceCheck'),
    })
  }
}

const askAboutDate: Step<Bill> = async ({ header }) => {
  const isOtherDay = setDate(header.businessDate) !== setDate()
  if (isOtherDay && $qySysAuth('shopStockInBill.checkNotWorkDate')) {
    await showConfirm({ message: '业务日期和审核日期不一致，是否继续审核？' })
  }
}

const askIfLate: Step<Bill> = async ({ header }) => {
  const { sysWorkDateCheckDay, sysWorkDateCheckOverTime } = store.systemParams
  const days = Number(sysWorkDateCheckDay)
  const minutes = (new Date().setSeconds(0) - Number(header.businessDate)) / MINUTE
  if (days > 0 && minutes > days * 24 * 60) await askAboutDelay(sysWorkDateCheckOverTime)
}

export const auditQuestions = [
  askAboutDate,
  askIfLate,
  askToAudit<Line>({
    isOn: () => Boolean(store.systemParams.sysStockInPriceIsZeroPrompt),
    message: '存在非赠品价格为0的品项，是否继续审核?',
    counts: ({ giftFlag }) => !giftFlag,
  }),
]

export const evaluateSupplier = evaluateDelivery({ billType: '20', title: '供货商评价' })

/** Opens the supplier's evaluation after an audit, and after its toast, which the loading indicator would replace. */
export const offerEvaluation: Step<Bill> = (bill, run) => {
  if (store.systemParams.sysSupplierEvaluate === 1 && can('evaluate')) return evaluateSupplier(bill, run)
}

import { setDate } from '@/core/pure/dates'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import { evaluate } from '@/bill-common/evaluation/evaluate'
import type { Step } from '@/bill-common/actions'
import { $qyApi } from '@/server'
import { $qyToast, showConfirm } from '@/ui/messages'
import { BILL_TYPE, can, type StockInBill } from './record'

const MINUTE = 60_000

/** Goods that are received late: "1" lets the user go on, "2" only whoever may force it. */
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

const askAboutDate: Step<StockInBill> = async ({ header }) => {
  const isOtherDay = setDate(header.businessDate) !== setDate()
  if (isOtherDay && $qySysAuth('shopStockInBill.checkNotWorkDate')) {
    await showConfirm({ message: '业务日期和审核日期不一致，是否继续审核？' })
  }
}

const askIfLate: Step<StockInBill> = async ({ header }) => {
  const { sysWorkDateCheckDay, sysWorkDateCheckOverTime } = store.systemParams
  const days = Number(sysWorkDateCheckDay)
  const minutes = (new Date().setSeconds(0) - Number(header.businessDate)) / MINUTE
  if (days > 0 && minutes > days * 24 * 60) await askAboutDelay(sysWorkDateCheckOverTime)
}

const askToAudit: Step<StockInBill> = ({ lines }) => {
  const isFree = lines.some(({ inMoneyWithTax, giftFlag }) => Number(inMoneyWithTax) === 0 && !giftFlag)
  return showConfirm({
    message:
      isFree && store.systemParams.sysStockInPriceIsZeroPrompt
        ? '存在非赠品价格为0的品项，是否继续审核?'
        : '确定要审核该单据吗?',
  })
}

export const auditQuestions = [askAboutDate, askIfLate, askToAudit]

export const evaluateSupplier: Step<StockInBill> = async ({ id, header }) => {
  const { supplierEvaluateRecords } = await $qyApi<{ supplierEvaluateRecords?: unknown[] }>(
    'stockInBill.getEvaluate',
    id,
  )
  if (!supplierEvaluateRecords?.length) return $qyToast.fail('没有可用的供货商评价档案！')
  return evaluate({ bill: header, billType: `${BILL_TYPE}`, title: '供货商评价' })
}

/** After an audit. It waits for the toast, whose place the loading indicator would take. */
export const offerEvaluation: Step<StockInBill> = (bill, run) => {
  if (store.systemParams.sysSupplierEvaluate === 1 && can('evaluate')) return evaluateSupplier(bill, run)
}

import {
  ask,
  refuseWhileOpen,
  reload,
  runSteps,
  saveFirst,
  sayAnswer,
  send,
  type ActionRow,
  type Step,
} from '@/bill-common/actions'
import { inquiryActions } from '@/bill-common/j4/inquiry/inquiryActions'
import { isSent, isUnaudited } from '@/bill-common/j4/inquiry/inquiryHeader'
import { onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isAtStage } from '@/bill-common/j4/j4Header'
import { isLost, refusalOf } from '@/core/pure/envelope'
import { showConfirm } from '@/ui/messages'
import { isPricedBySuppliers, stockQuotation } from './family'
import { mayReprice, type Bill, type Header } from './record'

export const refuseNameless = refuseWhileOpen<Header>([
  { applies: ({ quotationName }) => quotationName === '', message: '请填写报价单名称!', toast: 'fail' },
])

const checkContent: Step<Bill> = (bill, run) => runSteps(bill, [refuseNameless, refuseEmpty], run)

/** Has the server check the suppliers. The user may send the quotation despite its objections. */
const checkSuppliers: Step<Bill> = async (bill, run) => {
  await bill.catchUp(run)
  try {
    await stockQuotation.requests.operation('sendEDIcheckSup')(bill.id, bill.payload())
  } catch (failure) {
    if (isLost(failure)) throw failure
    await showConfirm({ message: `${refusalOf(failure).message ?? ''}是否继续发送?` })
  }
}

export function actions(): ActionRow<Bill>[] {
  const { requests } = stockQuotation
  const usual = inquiryActions(stockQuotation, {
    checkContent,
    recheck: requests.recheck,
    unRecheck: requests.unRecheck,
  })
  const isOurs = (header: Header) => !isPricedBySuppliers(header)

  return [
    onlyIf(isOurs, usual.remove),
    onlyIf(isOurs, usual.save),
    usual.audit,
    usual.unaudit,
    usual.recheck,
    usual.unRecheck,
    {
      text: '发送至EDI',
      type: 'info',
      right: 'sendBillToSupplierEdi',
      shown: (header) =>
        isUnaudited(header) && !isSent(header, '1', '2', '3') && isAtStage(header, '-3', '-1', '0'),
      steps: [
        ask('确定发送至EDI吗'),
        checkContent,
        saveFirst(requests.save),
        checkSuppliers,
        send(requests.operation('sendBill')),
        reload,
        sayAnswer,
      ],
    },
    {
      text: '再次发送至EDI',
      type: 'info',
      right: 'reSendBillToSupplierEdi',
      shown: (header) => isUnaudited(header) && isSent(header, '3') && mayReprice(),
      steps: [
        ask('确定再次发送单据至EDI吗？'),
        saveFirst(requests.save),
        send(requests.operation('reSendBillToEDI')),
        reload,
        sayAnswer,
      ],
    },
    onlyIf((header) => !isSent(header, '1', '2'), usual.submit),
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}

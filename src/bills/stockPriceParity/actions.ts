import {
  ask,
  refuseWhileOpen,
  reload,
  runSteps,
  saveFirst,
  say,
  send,
  type ActionRow,
  type Step,
} from '@/bill-common/actions'
import { inquiryActions } from '@/bill-common/j4/inquiry/inquiryActions'
import { isSent, isUnaudited } from '@/bill-common/j4/inquiry/inquiryHeader'
import { onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isAtStage } from '@/bill-common/j4/j4Header'
import { pricesInSteps } from '../stockQuotation/record'
import { stockPriceParity } from './family'
import { isSet, type Bill, type Header } from './record'

export const refuseNameless = refuseWhileOpen<Header>([
  { applies: ({ quotationName }) => !quotationName, message: '请填写比价单名称!', toast: 'fail' },
])

const refuseUndated = refuseWhileOpen<Header>([
  { applies: ({ validDateBegin }) => validDateBegin === '', message: '请填写开始时间!', toast: 'fail' },
  { applies: ({ validDateEnd }) => validDateEnd === '', message: '请填写结束时间!', toast: 'fail' },
])

const checkContent: Step<Bill> = (bill, run) =>
  runSteps(bill, [refuseNameless, refuseUndated, refuseEmpty], run)

export function actions(): ActionRow<Bill>[] {
  const { requests } = stockPriceParity
  const usual = inquiryActions(stockPriceParity, {
    checkContent,
    recheck: requests.operation('recheck'),
    unRecheck: requests.operation('unRecheck'),
  })
  const isUnsent = (header: Header) => isSent(header, '0')

  return [
    usual.remove,
    usual.save,
    usual.audit,
    onlyIf(isUnsent, usual.unaudit),
    { ...usual.recheck, right: 'recheck' },
    usual.unRecheck,
    {
      text: '刷新报价信息',
      type: 'info',
      right: 'refresh',
      shown: (header) => isUnaudited(header) && !pricesInSteps() && isAtStage(header, '-3', '-1', '0'),
      steps: [
        checkContent,
        saveFirst(requests.save),
        send(requests.operation('refreshStockPriceParity', false)),
        reload,
        say('刷新报价信息成功！'),
      ],
    },
    onlyIf(isUnaudited, usual.submit),
    usual.withdraw,
    usual.agree,
    usual.refuse,
    {
      text: '发送EDI',
      type: 'primary',
      right: 'sendEdi',
      shown: (header) => header.planState === 1 && isSet('sysStockPriceParitySendEDI') && isUnsent(header),
      steps: [ask('确定要发送到EDI吗?'), send(requests.operation('sendBill')), reload, say('成功')],
    },
  ]
}

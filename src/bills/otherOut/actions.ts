import { refuseWhileOpen, type ActionRow } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isUnrechecked } from '@/bill-common/j4/j4Header'
import { otherOut } from './family'
import { shopLabel, type Bill, type Header } from './record'

const hasNoDate = ({ businessDate }: Header) => !businessDate
const hasNoShop = ({ shopDTO }: Header) => !shopDTO?.id

/** Checks the header before goods are added. The message differs on a new bill. */
export function checkHeader(bill: Bill): void {
  const isOther = shopWord() === '公司'
  const ofNew = `请先选择${shopLabel()}${isOther ? '！' : ''}`
  refuseWhileOpen<Header>([
    { applies: hasNoDate, message: '请先选择业务日期!', toast: 'fail' },
    { applies: hasNoShop, message: bill.id ? `请先选择${shopWord()}!` : ofNew, toast: 'fail' },
  ])(bill, {})
}

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(otherOut)
  return [
    usual.remove,
    usual.audit,
    onlyIf(isUnrechecked, usual.unaudit),
    usual.save,
    usual.recheck,
    onlyIf(({ billState }) => billState === 1, usual.unRecheck),
    onlyIf(({ offsetFlag }) => offsetFlag === false, { ...usual.weigh, class: 'yellow' }),
    usual.unweigh,
    usual.endWeighing,
  ]
}

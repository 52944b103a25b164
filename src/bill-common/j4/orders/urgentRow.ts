import { runAction, showConfirm } from '@/ui/messages'
import type { Row } from '@/ui/rows/rows'
import type { AnyBill } from '../../useBillEditor'

interface UrgentRow<Header extends object> {
  bill: AnyBill & { header: Header }
  field: keyof Header & string
  disabled: (header: Header) => boolean
}

/** The switch that makes an order urgent. Urgent orders offer other goods, so switching it off deletes the lines. */
export function urgentRow<Header extends object>({ bill, field, disabled }: UrgentRow<Header>): Row<Header> {
  async function confirm(header: Header): Promise<void> {
    if (header[field] || !bill.hasLines()) return
    try {
      await showConfirm({ message: '确定要更换加急标识吗？会清空明细！' })
    } catch (declined) {
      Object.assign(header, { [field]: true })
      throw declined
    }
    bill.clearLines()
  }
  bill.linesDependOn(field)
  return {
    kind: 'switch',
    label: '加急标识',
    field,
    disabled,
    change: (header) => runAction(() => confirm(header)),
  }
}

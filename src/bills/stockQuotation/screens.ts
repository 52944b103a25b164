import { refuseWhileOpen } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { ownOrganisation, periodStart } from '@/bill-common/j4/inquiry/inquiryHeader'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { thisMoment } from '@/core/pure/dates'
import { $qyToast } from '@/ui/messages'
import { actions, refuseNameless } from './actions'
import { contentOf } from './content'
import { stockQuotation } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(stockQuotation, actions())
  return { title: () => bill.header.code, bill, buttons, content: contentOf(bill), maxBtn: 5 }
})

async function preset(made: Header): Promise<void> {
  const businessDate = await periodStart()
  if (businessDate) made.businessDate = businessDate
}

const refuseUndated = refuseWhileOpen<Header>([
  { applies: ({ validDateBegin }) => validDateBegin === '', message: '请填写开始时间!', toast: 'fail' },
  { applies: ({ validDateEnd }) => validDateEnd === '', message: '请填写结束时间!', toast: 'fail' },
])

export const Create = billScreen(() => {
  const header: Header = {
    ...ownOrganisation(),
    quotationName: '',
    quotationDate: thisMoment(),
    validDateBegin: '',
    validDateEnd: '',
    buyerNum: 0,
    sellerNum: 0,
    businessTypeDTO: {},
    memo: '',
    planState: 0,
    ediInteractionFlag: 0,
    autoType: 1,
    hasReckonCost: 0,
    updateIndicator: 'Append',
    billEmp: '',
  }

  const steps = createSteps(stockQuotation, {
    checks: [refuseNameless, refuseUndated],
    addLines: () => $qyToast.fail('单据明细不能为空'),
    // The server expects these lists, although the partners are sent as `buyer` and `seller`.
    more: () => ({ buyers: [], sellers: [] }),
  })
  const { bill, buttons } = useNewJ4Bill(stockQuotation, header, steps, { preset })
  return { title: '新增采购报价单', bill, buttons, content: contentOf(bill) }
})

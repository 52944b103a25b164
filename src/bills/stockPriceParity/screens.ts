import { billScreen } from '@/bill-common/billScreen'
import { ownOrganisation, periodStart } from '@/bill-common/j4/inquiry/inquiryHeader'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { liveLines, sentLines } from '@/bill-common/lines'
import { thisMoment } from '@/core/pure/dates'
import { actions, refuseNameless } from './actions'
import { contentOf } from './content'
import { stockPriceParity } from './family'
import { importQuotation } from './importQuotation'
import type { Header, Line } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(stockPriceParity, actions())
  return { title: () => bill.header.code, bill, buttons, content: contentOf(bill), maxBtn: 5 }
})

async function preset(made: Header): Promise<void> {
  made.quotationDate = (await periodStart()) ?? made.quotationDate
}

/** Leaves out the quotes, which the server has. */
function more(_header: Header, lines: Line[]): object {
  const details = sentLines(liveLines(lines), 'goodsUUid').map(({ seller: _quotes, ...line }) => line)
  return { progress: -1, details, detailAdd: details }
}

export const Create = billScreen(() => {
  const header: Header = {
    ...ownOrganisation(),
    quotationDTO: {},
    quotationName: '',
    questionEmployeeDTO: {},
    businessTypeDTO: {},
    autoType: 1,
    validDateBegin: '',
    validDateEnd: '',
    memo: '',
    planState: 0,
    quotationDate: thisMoment(),
    seller: [],
    buyer: [],
    sellerNum: 0,
    buyerNum: 0,
    updateIndicator: 'Append',
  }

  const steps = createSteps(stockPriceParity, { checks: [refuseNameless], addLines: importQuotation, more })
  const { bill, buttons } = useNewJ4Bill(stockPriceParity, header, steps, { preset })
  return { title: '新增采购比价单', bill, buttons, content: contentOf(bill) }
})

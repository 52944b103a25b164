import { refuseWhileOpen, type Step } from '@/bill-common/actions'
import { shopLabel } from './headerRows'
import { isOwn, type Bill, type Header } from './record'

const isDated = ({ stockType }: Header) => stockType !== 1

export const checkHeader: Step<Bill> = (bill, run) =>
  refuseWhileOpen<Header>([
    {
      applies: (header) => isDated(header) && !header.businessDate,
      message: '请先选择业务日期!',
      toast: 'fail',
    },
    {
      applies: (header) => isOwn(header) && !header.shopDTO?.id,
      message: `请先选择${shopLabel()}！`,
      toast: 'fail',
    },
    {
      applies: (header) => isOwn(header) && !header.supplierDTO?.id,
      message: '请先选择供货商!',
      toast: 'fail',
    },
    {
      applies: (header) => isDated(header) && !header.arriveDate,
      message: '请先选择到货日期!',
      toast: 'fail',
    },
  ])(bill, run)

import { refuseWhileOpen } from '@/bill-common/j4/supplierOrder'
import { shopLabel } from './headerRows'
import { isOwn, type Header } from './record'

const isDated = ({ stockType }: Header) => stockType !== 1

/** Requires the header fields that the user can still fill in. */
export const checkHeader = refuseWhileOpen<Header>(() => [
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
])

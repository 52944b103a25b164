import { centerCheckBill4cld } from './centerCheckBill4cld'
import { centerCheckIn4cld } from './centerCheckIn4cld'
import { centerCheckOut4cld } from './centerCheckOut4cld'
import { centerInside4cld } from './centerInside4cld'
import { common } from './common'
import { distributionOutBill4cld } from './distributionOutBill4cld'
import { itemSearch4cld } from './itemSearch4cld'
import { reportForm } from './reportForm'
import { salesOutBill4cld } from './salesOutBill4cld'
import { stockApplyBill4cld } from './stockApplyBill4cld'
import { stockInBill4cld } from './stockInBill4cld'
import { stockOrderBill4cld } from './stockOrderBill4cld'
import { unifyReturnBill4cld } from './unifyReturnBill4cld'

/** Every named server operation, by namespace and method. */
export const apiRegistry = {
  common,
  reportForm,
  distributionOutBill4cld,
  salesOutBill4cld,
  stockInBill4cld,
  stockOrderBill4cld,
  centerCheckBill4cld,
  centerCheckIn4cld,
  centerCheckOut4cld,
  centerInside4cld,
  stockApplyBill4cld,
  unifyReturnBill4cld,
  itemSearch4cld,
}

import { breakBill } from './breakBill'
import { centerCheckBill4cld } from './centerCheckBill4cld'
import { centerCheckIn4cld } from './centerCheckIn4cld'
import { centerCheckOut4cld } from './centerCheckOut4cld'
import { centerInside4cld } from './centerInside4cld'
import { checkBill } from './checkBill'
import { common } from './common'
import { departmentReceive } from './departmentReceive'
import { directOrderBill } from './directOrderBill'
import { distributioninbills } from './distributioninbills'
import { distributionOutBill4cld } from './distributionOutBill4cld'
import { foodReckonBill } from './foodReckonBill'
import { insideMoveBill } from './insideMoveBill'
import { itemSearch4cld } from './itemSearch4cld'
import { j4common } from './j4common'
import { j4house } from './j4house'
import { j4shop } from './j4shop'
import { j4suppliers } from './j4suppliers'
import { otherOut } from './otherOut'
import { reportForm } from './reportForm'
import { salesOut } from './salesOut'
import { salesOutBill4cld } from './salesOutBill4cld'
import { shopDirectInBill } from './shopDirectInBill'
import { shopOrderBill } from './shopOrderBill'
import { shopOrderSend } from './shopOrderSend'
import { shopStraightInBill } from './shopStraightInBill'
import { shopStraightOrderBill } from './shopStraightOrderBill'
import { stockApplyBill4cld } from './stockApplyBill4cld'
import { stockApplyOrder } from './stockApplyOrder'
import { stockInBill } from './stockInBill'
import { stockInBill4cld } from './stockInBill4cld'
import { stockOrderBill } from './stockOrderBill'
import { stockOrderBill4cld } from './stockOrderBill4cld'
import { stockPriceParity } from './stockPriceParity'
import { stockQuotation } from './stockQuotation'
import { uniformDistributionOutBill } from './uniformDistributionOutBill'
import { unifyReturnBill4cld } from './unifyReturnBill4cld'

/** All named server operations, by namespace and method. Some are only called by code outside the app's modules. */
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

  j4common,
  j4shop,
  j4house,
  j4suppliers,
  stockInBill,
  distributioninbills,
  shopDirectInBill,
  shopStraightInBill,
  shopOrderBill,
  stockApplyOrder,
  stockOrderBill,
  shopOrderSend,
  directOrderBill,
  shopStraightOrderBill,
  stockQuotation,
  stockPriceParity,
  uniformDistributionOutBill,
  insideMoveBill,
  salesOut,
  otherOut,
  breakBill,
  departmentReceive,
  checkBill,
  foodReckonBill,
}

import { openPopup } from '@/bill-common/popups/popups'
import type { Bill } from './family'
import GoodsPage from './GoodsPage.vue'

/** Lets the user pick and count goods, which are stored at once: by plan, or beyond it. */
export async function pickNewGoods(bill: Bill, beyondPlan: boolean): Promise<void> {
  try {
    await openPopup(GoodsPage, { bill, beyondPlan })
  } catch (declined) {
    // Goods whose answer was lost may be on the bill.
    await bill.catchUp()
    throw declined
  }
}

import { openPopup } from '@/ui/popups/popups'
import type { Bill } from './family'
import GoodsPage from './GoodsPage.vue'

/** Lets the user pick and count goods, from the plan or beyond it, and stores them at once. */
export async function pickNewGoods(bill: Bill, beyondPlan: boolean): Promise<void> {
  try {
    await openPopup(GoodsPage, { bill, beyondPlan })
  } catch (declined) {
    // The server may have stored goods although its answer was lost.
    await bill.catchUp()
    throw declined
  }
}

import { isLost } from '@/core/pure/envelope'
import { showAlert } from '@/ui/messages'

export interface OrderAnswer {
  message?: string
}

/**
 * Awaits a request that can't be undone, such as a dispatch, and shows the server's message. Once the request may have
 * arrived, even without a response, `readAnew` replaces the rows on the screen, so that nothing is dispatched twice.
 */
export async function giveOrder(order: Promise<OrderAnswer>, readAnew: () => Promise<void>): Promise<void> {
  const { message = '' } = await order.catch(async (failure: unknown) => {
    if (isLost(failure)) await readAnew()
    throw failure
  })
  await readAnew()
  await showAlert({ message })
}

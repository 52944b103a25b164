import { isLost } from '@/core/pure/envelope'
import { showAlert } from '@/ui/messages'

export interface OrderAnswer {
  message?: string
}

/**
 * Sends an order that can't be taken back, and shows the server's message. As soon as the order may have arrived,
 * even without an answer, `readAnew` drops the rows on the screen, so that nothing can be ordered twice.
 */
export async function giveOrder(order: Promise<OrderAnswer>, readAnew: () => Promise<void>): Promise<void> {
  const { message = '' } = await order.catch(async (failure: unknown) => {
    if (isLost(failure)) await readAnew()
    throw failure
  })
  await readAnew()
  await showAlert({ message })
}

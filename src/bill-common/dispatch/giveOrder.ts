import { isLost } from '@/core/pure/envelope'
import { showAlert } from '@/ui/messages'

export interface OrderAnswer {
  message?: string
}

/**
 * Gives an order that can't be taken back, and ends with the server's word on it. What the screen showed has no
 * meaning any more as soon as the order may have arrived, whether or not its answer comes: `readAnew` drops it
 * before it asks for the rest, so that nothing can be ordered a second time.
 */
export async function giveOrder(order: Promise<OrderAnswer>, readAnew: () => Promise<void>): Promise<void> {
  const { message = '' } = await order.catch(async (failure: unknown) => {
    if (isLost(failure)) await readAnew()
    throw failure
  })
  await readAnew()
  await showAlert({ message })
}

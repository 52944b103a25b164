import { isLost } from '@/core/pure/envelope'
import { showAlert } from '@/ui/messages'
import { answerOf } from '../answerOf'

export interface OrderAnswer {
  message?: string
}

/**
 * Gives an order that can't be taken back, and ends with the server's word on it. What the screen showed has no
 * meaning any more as soon as the order may have arrived, whether or not its answer comes: `readAnew` drops it
 * before it asks for the rest, so that nothing can be ordered a second time.
 */
export async function giveOrder(
  order: PromiseLike<OrderAnswer>,
  readAnew: () => Promise<void>,
): Promise<void> {
  const { message = '' } = await answerOf(order).catch(async (failure: unknown) => {
    if (isLost(failure)) await readAnew()
    throw failure
  })
  await readAnew()
  await showAlert({ message })
}

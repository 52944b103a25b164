import { deepCopy } from '@/core/pure/records'
import {
  askToClear,
  create,
  reload,
  runSteps,
  say,
  send,
  showCreated,
  type Run,
  type Step,
} from '@/bill-common/actions'
import { openPopup, whileOnTop } from '@/ui/popups/popups'
import { runAction } from '@/ui/messages'
import { checkHeader } from '../addLines'
import { shopOrder } from '../family'
import type { Bill } from '../record'
import IntellectBasisPop from './IntellectBasisPop.vue'
import IntellectOrderPop from './IntellectOrderPop.vue'
import { findBasis, generateOrder, type Generation } from './requests'

type Made = { generation: Generation }

/** Creates an order. After a lost answer, the list is searched for it, as with orders made by hand. */
const make = (generation: Generation): Step<Bill> =>
  create<Bill>(
    {
      ...shopOrder.requests,
      create(content) {
        const { generation: made, ...header } = content as Made
        return generateOrder(header, made)
      },
    },
    () => ({ generation }),
  )

/** Replaces the lines of a stored order. Repeating the request after a lost answer is harmless. */
const refill = (generation: Generation): Step<Bill> =>
  send((_id, content) => generateOrder(content, generation))

/** Replaces all lines of an order by those that the server makes from a forecast. */
export async function orderByForecast(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  await askToClear(bill, '智能订货会清空品项,是否继续?')

  async function generate(generation: Generation): Promise<void> {
    const isStored = Boolean(bill.id)
    // All lines are replaced, so the user must first see any that others have added.
    const run: Run = isStored ? { decidedAt: Date.now() } : {}
    await runSteps(bill, [(isStored ? refill : make)(generation)], run)
    // Runs even if the user has closed the page meanwhile.
    const rest = isStored ? [reload, say('成功！')] : [say('生成单据成功'), showCreated]
    void runAction(() => runSteps(bill, rest, run))
  }

  try {
    await openPopup(IntellectOrderPop, { order: deepCopy(bill.header), generate })
  } catch (declined) {
    // The server may have made the lines all the same.
    await bill.catchUp()
    throw declined
  }
}

/** Shows the forecast from which an order was made. */
export async function showBasis({ id }: Bill): Promise<void> {
  await openPopup(IntellectBasisPop, { data: await whileOnTop(findBasis(id)) })
}

import { deepCopy } from '@/core/pure/records'
import {
  clearAfter,
  create,
  reload,
  runSteps,
  say,
  send,
  showCreated,
  type Run,
  type Step,
} from '@/bill-common/actions'
import { openPopup, whileOnTop } from '@/bill-common/popups/popups'
import { runAction } from '@/ui/messages'
import { checkHeader } from '../addLines'
import { shopOrder } from '../family'
import type { Bill } from '../record'
import IntellectBasisPop from './IntellectBasisPop.vue'
import IntellectOrderPop from './IntellectOrderPop.vue'
import { findBasis, generateOrder, type Generation } from './requests'

type Made = { generation: Generation }

/** The server makes a new order. After a lost answer it is looked for in the list, like one made by hand. */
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

/** The server gives a stored order other lines. Doing so again after a lost answer does no harm. */
const refill = (generation: Generation): Step<Bill> =>
  send((_id, content) => generateOrder(content, generation))

/** Lets the server order what a forecast says, in the place of all lines. */
export async function orderByForecast(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  await clearAfter(bill, '智能订货会清空品项,是否继续?')()

  async function generate(generation: Generation): Promise<void> {
    const isStored = Boolean(bill.id)
    // All lines give way, also those that others have added since.
    const run: Run = isStored ? { decidedAt: Date.now() } : {}
    await runSteps(bill, [(isStored ? refill : make)(generation)], run)
    // Also for a user who has closed the page meanwhile.
    const rest = isStored ? [reload, say('成功！')] : [say('生成单据成功'), showCreated]
    void runAction(() => runSteps(bill, rest, run))
  }

  try {
    await openPopup(IntellectOrderPop, { order: deepCopy(bill.header), generate })
  } catch (declined) {
    // Whether the lines have been made, only the server can tell.
    await bill.catchUp()
    throw declined
  }
}

/** Shows what a forecast has filled an order by. */
export async function showBasis({ id }: Bill): Promise<void> {
  await openPopup(IntellectBasisPop, { data: await whileOnTop(findBasis(id)) })
}

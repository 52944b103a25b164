import { computed, type ComputedRef } from 'vue'
import type { ErrorRecord } from '@/core/pure/envelope'
import { endWithoutResult } from '@/core/pure/never'
import { router } from '@/core/router'
import { $qyGo } from '@/device/go'
import type { BillButton } from '@/ui/kit/qy/QyBillBtn.vue'
import { $qyToast, runAction, showConfirm } from '@/ui/messages'
import { orderFrontFunc, orderSuccess } from '@/ui/messages/orderActions'
import { refuse } from './refuse'
import type { TypingLock } from './typingLock'
import type { AnyBill } from './useBillEditor'

/** What the steps of one action hand on: the last answer of the server. */
export interface Run {
  answer?: unknown
}

/** Part of an action. The next one begins when it has succeeded; declined or failed, it ends the action. */
export type Step<Bill = AnyBill> = (bill: Bill, run: Run) => unknown

export interface ActionRow<Bill extends AnyBill> {
  text: string
  type: BillButton['type']
  /** The function that the user needs, without the bill type. */
  right?: string
  shown?(header: Bill['header']): boolean
  steps: Step<Bill>[]
}

/** Whoever leaves the screen ends the action: what is left of it would happen on another one. */
export async function runSteps<Bill>(bill: Bill, steps: readonly Step<Bill>[], run: Run = {}): Promise<void> {
  const screen = router.currentRoute.value
  for (const step of steps) {
    if (router.currentRoute.value !== screen) return endWithoutResult()
    await step(bill, run)
  }
}

/** The buttons of a bill, from the family's table. None acts while an amount is being typed. */
export function useActions<Bill extends AnyBill>(
  bill: Bill,
  rows: readonly ActionRow<Bill>[],
  lock: TypingLock,
): ComputedRef<BillButton[]> {
  return computed(() =>
    rows.map(({ text, type, right, shown, steps }) => ({
      name: text,
      type,
      show: bill.stage !== 'awaited' && (!right || bill.family.can(right)) && (shown?.(bill.header) ?? true),
      handler: () => lock.refusesTap() || runAction(() => runSteps(bill, steps)),
    })),
  )
}

type ActionType =
  'add' | 'save' | 'submit' | 'check' | 'returned' | 'uncheck' | 'copy' | 'reCheck' | 'unReCheck'

/** Asks the usual question of an action, or one of the family's own. */
export const askTo =
  (action: ActionType): Step =>
  () =>
    orderFrontFunc(action)
export const ask =
  (message: string): Step =>
  () =>
    showConfirm({ message })

/** Shows the usual success of an action, a text of the family's own, or the server's message. */
export const tell =
  (action: ActionType): Step =>
  () =>
    orderSuccess(action)(undefined)
export const say =
  (message: string): Step =>
  () =>
    $qyToast.success(message)
export const sayAnswer: Step = (_bill, { answer }) =>
  $qyToast.success((answer as { message?: string } | undefined)?.message)

export const reload: Step = (bill) => bill.read()

/** Refuses a bill without lines; `instead` may offer something else. */
export const needLines =
  <Bill extends AnyBill>(...instead: Step<Bill>[]): Step<Bill> =>
  async (bill) => {
    if (bill.hasLines()) return
    await runSteps(bill, instead)
    await endWithoutResult()
  }

/** Sends a request about the bill; its content goes along for the operations that store it. */
export type Request = (billId: string, content: object) => PromiseLike<unknown>

/**
 * Sends the content, or only an order about the bill. Either way the server's bill is another one from
 * then on: it is read before anything else is sent.
 */
export const send =
  (request: Request): Step =>
  async (bill, run) => {
    run.answer = await bill.send((content) => request(bill.id, content))
  }

/** Saves before the next step if there is something to save and the bill's state allows it. */
export const saveChanges =
  <Bill extends AnyBill>(request: Request, allowed: (header: Bill['header']) => boolean): Step<Bill> =>
  async (bill) => {
    await bill.catchUp()
    if (allowed(bill.header) && bill.isChanged()) await bill.send((content) => request(bill.id, content))
  }

/**
 * Sends an audit. The server may ask back: it then fails with a code, after the user has agreed, and
 * wants the audit again with the header fields given for that code. Under "1" the bill has changed.
 */
export const audit = <Bill extends AnyBill>(
  request: Request,
  again: Record<string, Partial<Bill['header']>> = {},
): Step<Bill> =>
  async function sendAudit(bill, run): Promise<void> {
    try {
      await send(request)(bill, run)
    } catch (failure) {
      const { errorCode = '' } = failure as ErrorRecord
      const flags = again[errorCode]
      if (errorCode === '1') await bill.read()
      if (!flags) throw failure
      Object.assign(bill.header, flags)
      await sendAudit(bill, run)
    }
  }

/** Goes to the copy that the server has made; the original keeps what it had on the server. */
export const copy =
  (request: Request): Step =>
  async (bill) => {
    await bill.catchUp()
    await bill.read(String(await request(bill.id, bill.payload())))
  }

/** Makes a new bill of the content; `more` completes the body. */
export const create =
  <Bill extends AnyBill>(
    request: (content: object) => PromiseLike<unknown>,
    more: (header: Bill['header'], lines: Bill['lines']) => object = () => ({}),
  ): Step<Bill> =>
  async (bill, run) => {
    run.answer = await request({ ...bill.newBill(), ...more(bill.header, bill.lines) })
    bill.stage = 'made'
  }

/** Shows the bill that was made in the place of the create screen, so that "back" leads to the list. */
export const showCreated: Step = async ({ family }, { answer }) => {
  const { storeBills } = answer as { storeBills?: { id?: string }[] }
  await router.replace({ name: family.details, query: { orderId: storeBills?.[0]?.id } })
}

/** For a header row whose new value makes the lines worthless: asks, unless there are none, and clears them. */
export const clearAfter = (bill: AnyBill, message: string) => async (): Promise<void> => {
  if (bill.hasLines()) await showConfirm({ message })
  bill.clearLines()
}

/** Goes back one screen without the question about unsaved changes. */
export const leave: Step = (bill) => {
  bill.stage = 'left'
  $qyGo('BACK')
}

export interface Refusal<Header> {
  applies: (header: Header) => unknown
  message: string
  toast?: 'top' | 'fail'
}

/** Ends the action with the first reason that applies to the header. */
export const refuseFor =
  <Header extends object>(reasons: readonly Refusal<Header>[]): Step<{ header: Header }> =>
  ({ header }) => {
    const reason = reasons.find(({ applies }) => applies(header))
    if (reason) refuse(reason.message, reason.toast)
  }

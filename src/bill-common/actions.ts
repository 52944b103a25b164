import { computed, provide, ref, shallowRef, watch, type ComputedRef, type InjectionKey, type Ref } from 'vue'
import { refusalOf, type ErrorRecord } from '@/core/pure/envelope'
import { currentScreen, onRecall, onReturn, readdress, router } from '@/core/router'
import type { BillButton } from '@/ui/kit/qy/QyBillBtn.vue'
import { $qyToast, Stopped, runAction, showAlert, showConfirm } from '@/ui/messages'
import { orderFrontFunc, orderSuccess } from '@/bill-common/orderActions'
import { findMade, idIn, knownBills, type Creation } from './findMade'
import { makeOnce } from './makeOnce'
import { openPopups } from '@/ui/popups/popups'
import { refuse } from './refuse'
import type { TypingLock } from '@/ui/rows/typingLock'
import type { AnyBill, ActionState } from './useBillEditor'

/** What the steps of one action hand on. */
export interface Run extends ActionState {
  /** The last answer of the server. */
  answer?: unknown
  /** The id of the bill that the server has made. */
  madeId?: string
}

/** Part of an action. The next one begins when it has succeeded; declined or failed, it ends the action. */
export type Step<Bill = AnyBill> = (bill: Bill, run: Run) => unknown

/** The functions that exist for a family's type of bills. */
type RightOf<Bill extends AnyBill> = Parameters<Bill['family']['can']>[0]

export interface ActionRow<Bill extends AnyBill, Right = RightOf<Bill>> {
  text: string
  type: BillButton['type']
  class?: BillButton['class']
  /** The function that the user needs, without the bill type. */
  right?: Right
  shown?(header: Bill['header'], bill: Bill): boolean
  /**
   * False for what only stores the user's own work, or has the server add to it. All others decide about the bill: the
   * user must have seen what is in it.
   */
  decides?: false
  /** Answers while an amount is being typed, too. */
  alwaysOn?: boolean
  steps: Step<Bill>[]
}

/**
 * Whoever leaves the screen ends the action: what is left of it would happen on another one. What the server refuses
 * may be due to what others have changed, so the bill is brought up to date.
 */
export async function runSteps<Bill extends AnyBill>(
  bill: Bill,
  steps: readonly Step<Bill>[],
  run: Run = {},
): Promise<void> {
  const screen = currentScreen()
  try {
    for (const step of steps) {
      if (currentScreen() !== screen) throw new Stopped()
      await step(bill, run)
    }
  } catch (failure) {
    await bill.followRefusal(failure)
    throw failure
  }
}

/** From here on the action decides about the bill, though its button doesn't. */
export const decide: Step = (_bill, run) => void (run.decidedAt = Date.now())

/** Opens a bill again that could not be read; `BillPage` offers it. */
export const retryKey: InjectionKey<Ref<(() => void) | undefined>> = Symbol('retry')

/**
 * Opens a stored bill: asks for it, and shows it when the steps have succeeded too. It is read anew when its user has
 * signed in again, or has tapped a notification about it: edits stay. The address follows where the bill gives way to
 * another one, such as its copy.
 */
export function openStored<Bill extends AnyBill>(bill: Bill, steps: readonly Step<Bill>[]): void {
  const retry = shallowRef<() => void>()
  provide(retryKey, retry)
  const open = () =>
    void runAction(async () => {
      retry.value = undefined
      if (bill.stage !== 'awaited') return runSteps(bill, [...steps, () => bill.refresh()])
      try {
        await bill.read(bill.id, runSteps(bill, steps))
      } catch (failure) {
        retry.value = open
        throw failure
      }
    })
  open()
  const { details, idField = 'orderId' } = bill.family
  const showId = () => router.currentRoute.value.name === details && readdress({ [idField]: bill.id })
  watch(() => bill.id, showId)
  const isOutdated = ref(false)
  onReturn(() => {
    showId()
    isOutdated.value = true
  })
  onRecall(() => (isOutdated.value = true))
  // What lies over the screen works on the lines and the header as they are: others would never get its answer.
  watch(
    () => isOutdated.value && !openPopups.length,
    (isFree) => {
      if (!isFree) return
      isOutdated.value = false
      const screen = currentScreen()
      void $qyToast.isOver().then(() => currentScreen() === screen && open())
    },
  )
}

/** Whether the bill has a button now. It has none until it is known whether it needs an approval. */
export const isOffered = <Bill extends AnyBill>(bill: Bill, { right, shown }: ActionRow<Bill>): boolean =>
  bill.stage !== 'awaited' &&
  bill.needsApproval !== undefined &&
  (!right || bill.family.can(right)) &&
  (shown?.(bill.header, bill) ?? true)

/**
 * The buttons of a bill, from the family's table. They are off while an amount is being typed. What became of
 * earlier requests is known before the first question is asked.
 */
export function useActions<Bill extends AnyBill>(
  bill: Bill,
  rows: readonly ActionRow<Bill>[],
  lock: TypingLock,
): ComputedRef<BillButton[]> {
  async function run(row: ActionRow<Bill>): Promise<void> {
    const started: Run = { isOffered: () => isOffered(bill, row) }
    if (row.decides !== false) started.decidedAt = Date.now()
    await runSteps(bill, [catchUp, ...row.steps], started)
  }

  return computed(() =>
    rows.map((row) => ({
      name: row.text,
      type: row.type,
      class: row.class,
      show: isOffered(bill, row),
      handler: () => (!row.alwaysOn && lock.refusesTap()) || runAction(() => run(row)),
    })),
  )
}

/** Learns what became of earlier requests; ends the action if the bill has moved on, and it is out of place. */
export const catchUp: Step = (bill, run) => bill.catchUp(run)

type ActionType =
  'add' | 'save' | 'submit' | 'check' | 'returned' | 'uncheck' | 'copy' | 'reCheck' | 'unReCheck' | 'sendEdi'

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

/** Before a page that has something done about the bill for good: its user has seen what is in it. */
export const look: Step = (bill, run) => bill.lookAgain(run)

export const reload: Step = (bill) => bill.read()
/** After something that the server has stored apart from the bill's content: what was typed stays. */
export const refresh: Step = (bill) => bill.refreshBehind()

/** Refuses a bill without lines; `instead` may offer something else. */
export const needLines =
  <Bill extends AnyBill>(...instead: Step<Bill>[]): Step<Bill> =>
  async (bill, run) => {
    if (bill.hasLines()) return
    await runSteps(bill, instead, run)
    throw new Stopped()
  }

/** Sends a request about the bill; its content goes along for the operations that store it. */
export type Request = (billId: string, content: object) => Promise<unknown>

/**
 * Sends the content, or only an order about the bill. Either way the server's bill is another one from
 * then on: it is read before anything else is sent.
 */
export const send =
  (request: Request): Step =>
  async (bill, run) => {
    run.answer = await bill.send((content) => request(bill.id, content), run)
  }

/** Has the server delete the bill, which then counts as left. */
export const remove =
  (request: Request): Step =>
  async (bill, run) => {
    run.answer = await bill.remove((content) => request(bill.id, content), run)
  }

/**
 * Saves before the next step if there is something to save and the bill's state allows it. With `savesAlways` an
 * unchanged bill is sent too, but only by users who may save: the server would refuse the others, and the action with it.
 */
export const saveChanges =
  <Bill extends AnyBill>(
    request: Request,
    allowed: (header: Bill['header']) => boolean,
    savesAlways = false,
  ): Step<Bill> =>
  async (bill, run) => {
    await bill.lookAgain(run)
    const hasToSave = bill.isChanged() || (savesAlways && bill.family.can('save'))
    if (allowed(bill.header) && hasToSave) await bill.send((content) => request(bill.id, content), run)
  }

/** Saves on the way to something that the server does with the stored bill. */
export const saveFirst = (request: Request): Step => saveChanges(request, () => true, true)

/**
 * Sends an audit. The server may ask back: it then fails with a code, after the user has agreed, and wants
 * the audit again with the fields given for that code. They join the content of this audit alone: the next
 * one asks again. A request that sends them elsewhere takes them out of the content.
 */
export const audit = (request: Request, again: Record<string, object> = {}): Step => {
  const sendAudit = async (bill: AnyBill, run: Run, consent: object): Promise<void> => {
    try {
      await send((id, content) => request(id, { ...content, ...consent }))(bill, run)
    } catch (failure) {
      const agreed = again[(failure as ErrorRecord).errorCode ?? '']
      if (agreed) return sendAudit(bill, run, { ...consent, ...agreed })
      throw failure
    }
  }
  return (bill, run) => sendAudit(bill, run, {})
}

/** A copy that the server is asked for. */
interface Copying {
  /** What the screen held then. */
  shown: ReturnType<AnyBill['content']>
  creation: Creation
  /** The copy's id, once it is known. */
  madeId?: string
}

/** Goes on with the copy on the screen, unless nobody knows which bill that is, or it can't be read. */
async function showCopy(bill: AnyBill, { shown, madeId }: Copying): Promise<boolean> {
  if (!madeId) return false
  try {
    await bill.takeCopy(madeId, shown)
    return true
  } catch (failure) {
    refusalOf(failure)
    return false
  }
}

/**
 * Has the server copy the bill, with what has been changed on the screen, and goes to the copy; `stays` leaves the
 * original open, whatever the server answers. Otherwise the request gives the copy's id, or `storeBills` with it.
 */
export const copy =
  (request: Request, { stays = false }: { stays?: boolean } = {}): Step =>
  async (bill, run) => {
    await bill.lookAgain({ isOffered: run.isOffered })
    const { id, family } = bill
    const creation = { content: bill.payload(), known: knownBills(), isCopy: true }
    const copying: Copying = { shown: bill.content(), creation }
    // Showing the copy belongs to making it: where the sign-in expires meanwhile, the next try shows the one that is there.
    const isDone = await makeOnce(`${family.list}/${id}/copy`, copying, {
      async send(copying) {
        copying.madeId = idIn(await request(id, copying.creation.content))
        return stays || showCopy(bill, copying)
      },
      async find(copying) {
        copying.madeId ??= await findMade(family, copying.creation)
        return copying.madeId ? stays || showCopy(bill, copying) : undefined
      },
      takesRest: !stays,
    })
    if (isDone) return
    await $qyToast.success({ message: '复制成功，请在列表中查看', duration: 2000 })
    throw new Stopped()
  }

/** The server has made a bill, and does not say which. */
async function showInList(bill: AnyBill): Promise<never> {
  bill.stage = 'left'
  const message = '服务器没有返回新的单据，请在列表中查看'
  // A notification may have led on from under the message.
  await runSteps(bill, [() => showAlert({ message }), leave])
  throw new Stopped()
}

/** How new bills are sent. `create` gives the bill's id, or `storeBills` with it. */
export interface CreateRequests {
  create(content: object): Promise<unknown>
  save: Request
}

/**
 * Makes a new bill of the content; `more` completes the body. One that the server turns out to have by now, as after
 * a save half-way or a lost answer, is saved.
 */
export const create =
  <Bill extends AnyBill>(
    requests: CreateRequests,
    more: (header: Bill['header'], lines: Bill['lines']) => object = () => ({}),
  ): Step<Bill> =>
  async (bill, run) => {
    await bill.catchUp(run)
    if (!bill.id) {
      run.answer = await bill.make(requests.create, more(bill.header, bill.lines))
      run.madeId = idIn(run.answer)
      if (!run.madeId) return showInList(bill)
    } else {
      if (bill.isChanged()) await send(requests.save)(bill, run)
      run.madeId = bill.id
    }
    bill.stage = 'left'
  }

/** Shows the bill that was made in the place of the create screen, so that "back" leads to the list. */
export const showCreated: Step = async ({ family }, { madeId }) => {
  await router.replace({ name: family.details, query: { orderId: madeId } })
}

/** For a header row whose new value makes the lines worthless: asks, unless there are none, and clears them. */
export const clearAfter = (bill: AnyBill, message: string) => async (): Promise<void> => {
  if (bill.hasLines()) await showConfirm({ message })
  bill.clearLines()
}

/** Goes back one screen without the question about unsaved changes. */
export const leave: Step = (bill) => bill.leave()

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

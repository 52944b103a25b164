import {
  computed,
  provide,
  ref,
  shallowRef,
  toValue,
  watch,
  type ComputedRef,
  type InjectionKey,
  type Ref,
} from 'vue'
import { refusalOf, type ErrorRecord } from '@/core/pure/envelope'
import { sameRecord } from '@/core/pure/records'
import { currentScreen, onNotifiedAgain, onReturn, router, updateQuery } from '@/core/router'
import type { BillButton } from '@/ui/kit/qy/QyBillBtn.vue'
import { $qyToast, Stopped, confirmDeletion, runAction, showAlert, showConfirm } from '@/ui/messages'
import { orderFrontFunc, orderSuccess } from '@/bill-common/orderActions'
import type { Family } from './family'
import type { BillLine } from './lines'
import { findMade, idIn, knownBills, type Creation } from './findMade'
import { makeOnce } from './makeOnce'
import { openPopups } from '@/ui/popups/popups'
import { refuse } from './refuse'
import type { TypingLock } from '@/ui/rows/typingLock'
import type { AnyBill, ActionState } from './useBillEditor'

/** The state that the steps of one action share. */
export interface Run extends ActionState {
  /** The server's last answer. */
  answer?: unknown
  /** The id of the bill that the server has made. */
  madeId?: string
}

/**
 * A part of an action. The next step begins when it has succeeded. If the user declines, or it fails, the
 * action ends.
 */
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
   * False for actions that only store the user's own work, or add to it. All others decide about the bill, so
   * they end if others have changed something that the user hasn't seen.
   */
  decides?: false
  /** Works while an amount is being typed, too. */
  alwaysOn?: boolean
  steps: Step<Bill>[]
}

/**
 * Runs steps one after another, until the user leaves the screen. A refusal may be due to what others have
 * changed, so the bill is brought up to date after it.
 */
export async function runSteps<Bill extends AnyBill>(
  bill: Bill,
  steps: readonly Step<Bill>[],
  run: Run = {},
): Promise<void> {
  const screen = currentScreen()
  bill.acting++
  try {
    for (const step of steps) {
      if (currentScreen() !== screen) throw new Stopped()
      await step(bill, run)
    }
  } catch (failure) {
    await bill.followRefusal(failure)
    throw failure
  } finally {
    bill.acting--
  }
}

/** Marks the following steps as a decision about the bill, in an action with `decides: false`. */
export const decide: Step = (_bill, run) => void (run.decidedAt = Date.now())

/** Reads a bill again after a failure; `BillPage` offers it. */
export const retryKey: InjectionKey<Ref<(() => void) | undefined>> = Symbol('retry')

/**
 * Reads a stored bill, and shows it once `steps` have succeeded too. Reads it again, and keeps the user's
 * changes, after a new sign-in or a tap on a notification about the bill. The address follows if another bill
 * takes its place, such as a copy.
 */
export function openStored<Bill extends AnyBill>(bill: Bill, steps: readonly Step<Bill>[] = []): void {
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
  const showId = () => router.currentRoute.value.name === details && updateQuery({ [idField]: bill.id })
  watch(() => bill.id, showId)
  const isOutdated = ref(false)
  onReturn(() => {
    showId()
    isOutdated.value = true
  })
  onNotifiedAgain(() => (isOutdated.value = true))
  // Waits until all popups are closed, since they work on the present header and lines.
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

/**
 * Whether the bill has a button now. There are none until the server has said whether the bill needs an
 * approval.
 */
export const isOffered = <Bill extends AnyBill>(bill: Bill, { right, shown }: ActionRow<Bill>): boolean =>
  bill.stage !== 'awaited' &&
  bill.needsApproval !== undefined &&
  (!right || bill.family.can(right)) &&
  (shown?.(bill.header, bill) ?? true)

/**
 * Returns the buttons of a bill from its family's rows. They are off while an amount is being typed. Each
 * action first finds out what earlier requests have stored.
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

/**
 * Finds out what earlier requests have stored. Ends the action if others have changed the bill, or the button
 * is gone.
 */
const catchUp: Step = (bill, run) => bill.catchUp(run)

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
export const askToDelete =
  (message: string): Step =>
  () =>
    confirmDeletion(message)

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

/**
 * Reads the server's bill before a page that acts on it for good, and ends the action if the user hasn't seen
 * it all.
 */
export const look: Step = (bill, run) => bill.lookAgain(run)

export const reload: Step = (bill) => bill.read()
/** Reads the bill after the server has changed something outside its content. The user's changes stay. */
export const refreshBehind: Step = (bill) => bill.refreshBehind()

/** Ends the action for a bill without lines; `instead` are steps to run in that case. */
export const needLines =
  <Bill extends AnyBill>(...instead: Step<Bill>[]): Step<Bill> =>
  async (bill, run) => {
    if (bill.hasLines()) return
    await runSteps(bill, instead, run)
    throw new Stopped()
  }

/** A request about the bill. It gets the content too, for operations that store it. */
export type Request = (billId: string, content: object) => Promise<unknown>

/** Sends the content, or an order about the bill. The bill must then be read before anything else is sent. */
export const send =
  (request: Request): Step =>
  async (bill, run) => {
    run.answer = await bill.send((content) => request(bill.id, content), run)
  }

/** Deletes the bill. Leaving the screen then asks no question. */
export const remove =
  (request: Request): Step =>
  async (bill, run) => {
    run.answer = await bill.remove((content) => request(bill.id, content), run)
  }

/**
 * Saves if something has changed and `allowed` accepts the bill's state. With `savesAlways` an unchanged bill
 * is saved too, if the user may save: the server would refuse others, and end their action.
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

/** Saves before the server does something with the stored bill. */
export const saveFirst = (request: Request): Step => saveChanges(request, () => true, true)

/**
 * Sends an audit. The server may fail it with a code that asks for consent; once the user has agreed, it is
 * sent again with the fields of `again` for that code. They join the content of this audit only. A request that
 * sends them elsewhere removes them from the content.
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

/** A copy that the server was asked for, with its id once that is known. */
interface Copying {
  creation: Creation
  madeId?: string
}

/**
 * Has the server copy the bill with the changes on the screen, and shows the copy. With `stays` the original is
 * read again instead. Otherwise the request returns the copy's id, or `storeBills` with it.
 */
export const copy =
  (request: Request, { stays = false }: { stays?: boolean } = {}): Step =>
  async (bill, run) => {
    await bill.lookAgain({ isOffered: run.isOffered })
    const { id, family } = bill
    const shown = bill.content()

    /** Returns false if the copy's id is unknown, or the bill can't be read. */
    async function showNext(copied: typeof shown, { madeId }: Copying): Promise<boolean> {
      try {
        if (stays) await bill.read()
        else if (madeId) await bill.takeCopy(madeId, copied)
        return stays || Boolean(madeId)
      } catch (failure) {
        refusalOf(failure)
        return false
      }
    }

    // `makeOnce` shows the next bill, too: if the sign-in expires meanwhile, the next try finds the copy that
    // exists, and makes no other.
    const isDone = await makeOnce(`${family.list}/${id}/copy`, shown, {
      look: async (): Promise<Copying> => ({
        creation: { content: bill.payload(), known: knownBills(), isCopy: true },
      }),
      async send(copied, copying) {
        copying.madeId = idIn(await request(id, copying.creation.content))
        return showNext(copied, copying)
      },
      async find(copied, copying) {
        copying.madeId ??= await findMade(family, copying.creation)
        if (!copying.madeId) return undefined
        // A reading of the original would drop what the copy lacks.
        return (stays && !sameRecord(copied, shown)) || showNext(copied, copying)
      },
      takesRest: !stays,
    })
    if (isDone) return
    await $qyToast.success({ message: '复制成功，请在列表中查看', duration: 2000 })
    throw new Stopped()
  }

/** Leaves the screen after the server has made a bill without returning its id. */
async function showInList(bill: AnyBill): Promise<never> {
  bill.stage = 'left'
  const message = '服务器没有返回新的单据，请在列表中查看'
  // The user may have left the screen by a notification while the message was shown.
  await runSteps(bill, [() => showAlert({ message }), leave])
  throw new Stopped()
}

/** The requests for new bills. `create` returns the bill's id, or `storeBills` with it. */
export interface CreateRequests {
  create(content: object): Promise<unknown>
  save: Request
}

/**
 * Creates a bill of the content and the fields of `more`. If the server has the bill already, as after a save
 * half-way or a lost answer, the content is saved into it.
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

/** Replaces the create screen by the new bill, so that "back" leads to the list. */
export const showCreated: Step = async ({ family }, { madeId }) => {
  await router.replace({ name: family.details, query: { orderId: madeId } })
}

/** Clears the lines after a question, where no header field has changed. */
export async function askToClear(bill: AnyBill, message: string): Promise<void> {
  if (bill.hasLines()) await showConfirm({ message })
  bill.clearLines()
}

/** Clears the lines after a question, for the row of a header `field` whose new value makes them worthless. */
export function clearAfter<Header extends object>(
  bill: AnyBill & { header: Header },
  field: keyof Header & string,
  message: string | (() => string),
): () => Promise<void> {
  bill.linesDependOn(field)
  return () => askToClear(bill, toValue(message))
}

/** Goes back one screen without the question about unsaved changes. */
export const leave: Step = (bill) => bill.leave()

export interface Refusal<Header> {
  applies: (header: Header) => unknown
  message: string
  toast?: 'top' | 'fail'
}

/**
 * Ends the action with the first reason that applies to the header. A header that is closed to everybody passes:
 * nobody could give what it lacks.
 */
export const refuseWhileOpen =
  <Header extends object>(
    reasons: readonly Refusal<Header>[],
  ): Step<{ header: Header; family: Pick<Family<Header, BillLine>, 'isPartOpen'> }> =>
  ({ header, family }) => {
    const reason = family.isPartOpen(header, 'header') && reasons.find(({ applies }) => applies(header))
    if (reason) refuse(reason.message, reason.toast)
  }

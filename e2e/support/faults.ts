import type { Browser } from '@playwright/test'
import { difference, type Held } from './held'
import { expect, test } from './practice'
import { User, type Action, type Family, type Fault, type Mode } from './user'

const LAST_TRY = 3
const same = (one: Held | undefined, other: Held) => JSON.stringify(one) === JSON.stringify(other)

/**
 * The faults for each request: the server refuses it; the sign-in has expired; the request gets lost; the
 * response gets lost; the response comes after the user has pressed the back key.
 */
const modes: readonly Mode[] = ['refused', 'expired', 'unsent', 'unanswered', 'left']

interface Try {
  seen: string[]
  held: Held
  place: string
  isSuccess: boolean
  isDone: boolean
}

/**
 * Whether the messages tell of a success. A failure can come before a success, so the last message counts.
 * After the action's own success message, only reloading the bill can have failed.
 */
const hasSucceeded = (seen: string[], { name }: Action) =>
  seen.includes(`${name}成功`) ||
  /成功|审批已通过/.test(seen.findLast((text) => !text.includes('登录超时')) ?? '')
const toldOfFailure = (seen: string[]) =>
  seen.some((text) => /失败|refused|已改变|不存在|重新加载|登录超时/.test(text))
const saidNothing = (seen: string[]) => seen.every((text) => text.startsWith('?'))

async function tryOnce(user: User, isFirst: boolean): Promise<Try | undefined> {
  const { action } = user
  const from = user.seen.length
  if (!(await user.act())) return undefined
  await user.settle()
  const seen = user.seen.slice(from)
  // The previous attempt may have completed the action.
  const isLeft = isFirst || !action.nothingLeft || !seen.includes(action.nothingLeft)
  const isSuccess = !isLeft || hasSucceeded(seen, action)
  const isDone = isSuccess || (Boolean(action.silent) && saidNothing(seen) && !toldOfFailure(seen))
  return { seen, held: await user.held(), place: await user.place(), isSuccess, isDone }
}

/** Runs an action with at most one fault, and repeats it as a user would. `due` is the screen without a fault. */
async function go(browser: Browser, family: Family, action: Action, fault?: Fault, due?: string) {
  const user = await User.enter(browser, family, action)
  try {
    await user.begin()
    const before = await user.held()
    await user.watch(fault)
    const tries: Try[] = []
    while (tries.length < LAST_TRY) {
      const last = await tryOnce(user, tries.length === 0)
      if (!last) break
      tries.push(last)
      if (!fault || last.isDone || user.lacksChoice || (await user.hasLeft())) break
    }
    const { calls, stages, hasMetFault, errors, isStuck, lacksChoice } = user
    const ends = { held: await user.held(), screen: await user.screen(due) }
    return { before, tries, ...ends, calls, stages, hasMetFault, errors, isStuck, lacksChoice }
  } finally {
    await user.leave()
  }
}
type Run = Awaited<ReturnType<typeof go>>

/** Repeats a failed run once: on a busy machine it can miss a message, or stop by itself. */
async function goTwice(run: () => Promise<Run>, isFine: (result: Run) => boolean): Promise<Run> {
  const result = await run().catch(() => undefined)
  return result && isFine(result) ? result : run()
}

/** Compares a run to the one without a fault, and returns the difference. */
function compare(clean: Run, result: Run, mode: Mode, index: number): string {
  const { tries, held, screen, hasMetFault, errors, isStuck, lacksChoice } = result
  if (!hasMetFault) return 'the request did not come again'
  if (errors.length) return `error in the page: ${errors[0]}`
  if (isStuck) return 'never ends'
  if (tries.some((one) => one.isSuccess && !same(one.held, clean.held))) {
    return 'success was shown, but the back office holds something else'
  }
  if (mode === 'left' && tries.length === 1 && tries[0]?.place !== clean.tries[0]?.place) {
    const stages = [clean.before, ...clean.stages.slice(0, index + 1), clean.held]
    return stages.some((stage) => same(stage, held))
      ? ''
      : 'left half-way, and the back office is like at no stage'
  }
  if (!same(held, clean.held)) return 'the back office holds something else in the end'
  // A missing choice means that the action is already done.
  const isRefused = tries.length === LAST_TRY && !tries.at(-1)?.isDone && !lacksChoice
  if (isRefused) return 'done, but the user is refused for ever'
  if (screen === clean.screen) return ''
  return tries.some(({ seen }) => toldOfFailure(seen))
    ? ''
    : 'the screen differs in the end, and nothing was said'
}

const describe = ({ tries }: Run) =>
  tries.map(({ seen, place }) => `\n  ${seen.join(' | ').replaceAll('\n', ' ')} → ${place}`).join('')

/**
 * Tests a family's actions with a fault in each of their requests. In the end, the back office must have the
 * same data as without the fault, and no success message may come too early.
 */
export function throwFaults(family: Family, actions: readonly Action[]): void {
  for (const action of actions) {
    for (const mode of modes) {
      test(`${family.list} ${action.name} ${mode}`, async ({ browser }) => {
        const works = ({ tries: [first] }: Run) => Boolean(first && (action.silent || first.isSuccess))
        const clean = await goTwice(() => go(browser, family, action), works)
        expect(works(clean), `without a fault it works:${describe(clean)}`).toBe(true)

        const wrong: string[] = []
        for (const [index, key] of clean.calls.entries()) {
          // A GET changes nothing, so it makes no difference whether the request or the response is lost.
          if (mode === 'unsent' && key.startsWith('GET')) continue
          const result = await goTwice(
            () => go(browser, family, action, { key, mode }, clean.screen),
            ({ hasMetFault, isStuck }) => hasMetFault && !isStuck,
          )
          const fault = compare(clean, result, mode, index)
          if (fault) wrong.push(`${key}: ${fault}${describe(result)}${difference(clean.held, result.held)}`)
        }
        expect(wrong.join('\n')).toBe('')
      })
    }
  }
}

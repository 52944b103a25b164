import { User } from './user.mjs'

const LAST_TRY = 3
const same = (a, b) => JSON.stringify(a) === JSON.stringify(b)

/**
 * A failure may have come before a success: the last word about the action counts. Behind the action's own success, it
 * is only the bill that can't be read again.
 */
const hasSucceeded = (seen, { name }) =>
  seen.includes(`${name}成功`) ||
  /成功|审批已通过/.test(seen.findLast((text) => !text.includes('登录超时')) ?? '')
const toldOfFailure = ({ seen }) =>
  seen.some((text) => /失败|refused|已改变|不存在|重新加载|登录超时/.test(text))
const saidNothing = ({ seen }) => seen.every((text) => text.startsWith('?'))

/** Goes through an action with at most one fault, and tries again as a user would. */
async function go(phone, action, fault, signIn) {
  const user = await User.enter(phone, action, signIn)
  try {
    await user.begin()
    const before = await user.held()
    await user.watch(fault)
    const tries = []
    while (tries.length < LAST_TRY) {
      const from = user.seen.length
      if (!(await user.act())) break
      await user.settle()
      const last = { seen: user.seen.slice(from), held: await user.held(), place: await user.place() }
      tries.push(last)
      // The try before has done it all.
      const isLeft = tries.length === 1 || !last.seen.includes(action.nothingLeft)
      last.isSuccess = !isLeft || hasSucceeded(last.seen, action)
      last.isDone = last.isSuccess || (action.silent && saidNothing(last) && !toldOfFailure(last))
      if (!fault || last.isDone || user.lacksChoice || (await user.hasLeft())) break
    }
    const { calls, stages, met, errors, isStuck, signedIn, lacksChoice } = user
    const ends = { held: await user.held(), screen: await user.screen() }
    return { before, tries, ...ends, calls, stages, met, errors, isStuck, signedIn, lacksChoice }
  } finally {
    await user.leave()
  }
}

/** A run without a fault: what all others are measured by. A busy machine may miss what was said, and looks again. */
export async function cleanRun(phone, action) {
  const result = await tryCleanly(phone, action)
  return result.wrong ? tryCleanly(phone, action) : result
}

async function tryCleanly(phone, action) {
  try {
    const result = await go(phone, action)
    const [first] = result.tries
    const works = first && (action.silent || first.isSuccess)
    return works ? result : { ...result, wrong: first ? 'does not succeed' : 'is not offered' }
  } catch (error) {
    return { wrong: firstLine(error) }
  }
}

const firstLine = (error) => String(error).split('\n')[0]

/**
 * What can happen to each request of a clean run: the server refuses it, the sign-in has expired, it never
 * arrives, it is done but its answer is lost, or the answer comes after the user has pressed the back key.
 */
export const faultsFor = ({ calls }) =>
  calls.flatMap((key, index) => {
    const modes = ['refused', 'expired', 'unsent', 'unanswered', 'left']
    // For something that is only read, the second and the third are the same.
    return modes
      .filter((mode) => mode !== 'unsent' || !key.startsWith('GET'))
      .map((mode) => ({ key, mode, index }))
  })

export async function faultyRun(phone, { action, clean, fault }) {
  // A phone may break off by itself on a busy machine.
  for (let attempt = 1; ; attempt++) {
    try {
      const result = await go(phone, action, fault, clean.signedIn)
      if ((!result.met || result.isStuck) && attempt === 1) continue
      return { ...result, wrong: compare(clean, result, fault) }
    } catch (error) {
      if (attempt === 2) return { wrong: firstLine(error) }
    }
  }
}

/** What is wrong with a run, measured by the clean one. */
function compare(clean, result, { mode, index }) {
  const { tries, held, screen, met, errors, isStuck, lacksChoice } = result
  const [first] = tries
  const isStored = same(held, clean.held)
  if (!met) return 'the request did not come again'
  if (errors.length) return `error in the page: ${errors[0]}`
  if (isStuck) return 'never ends'
  if (tries.some((one) => one.isSuccess && !same(one.held, clean.held))) {
    return 'success was shown, but the back office holds something else'
  }
  if (mode === 'left' && tries.length === 1 && first.place !== clean.tries[0].place) {
    const stages = [clean.before, ...clean.stages.slice(0, index + 1), clean.held]
    return stages.some((stage) => same(stage, held))
      ? ''
      : 'left half-way, and the back office is like at no stage'
  }
  if (!isStored) return 'the back office holds something else in the end'
  // A choice that is gone says that it is done.
  const isRefused = tries.length === LAST_TRY && !tries.at(-1).isDone && !lacksChoice
  if (isRefused) return 'done, but the user is refused for ever'
  if (screen === clean.screen) return ''
  return tries.some(toldOfFailure) ? '' : 'the screen differs in the end, and nothing was said'
}

/** The first record that the back office holds and shouldn't, or should and doesn't, from where they part. */
export function difference(clean, result) {
  const linesOf = ({ held }) => [
    ...held.bills.flatMap((bill) => bill.split('\n')),
    JSON.stringify({ ...held, bills: [] }),
  ]
  const [due, got] = [linesOf(clean), linesOf(result)]
  const missing = due.find((line, index) => line !== got[index]) ?? ''
  const found = got.find((line, index) => line !== due[index]) ?? ''
  const end = [...missing].findIndex((letter, index) => letter !== found[index])
  const from = Math.max(0, end - 40)
  return missing === found
    ? undefined
    : { due: missing.slice(from, end + 60), got: found.slice(from, end + 60) }
}

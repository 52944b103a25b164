/** Enough for a slow device; one that takes longer won't answer at all. */
const PATIENCE = 15_000

/** Calls a facility of the shell. Rejects if the device lacks it or if it throws. */
export async function attempt<Facility, Answer>(
  facility: Facility | undefined,
  operation: (facility: Facility) => PromiseLike<Answer>,
): Promise<Answer> {
  if (!facility) throw new Error('The device lacks this')
  return operation(facility)
}

/** Rejects if the device doesn't answer in time. Don't use it for calls that wait for the user. */
export function inTime<Answer>(answer: Promise<Answer>, time = PATIENCE): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>
  const silence = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error('The device does not answer')), time)
  })
  return Promise.race([answer, silence]).finally(() => clearTimeout(timer))
}

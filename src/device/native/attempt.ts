/** Long enough for a slow device. One that hasn't answered by then won't. */
const PATIENCE = 15_000

/** Calls a facility of the shell. It fails where the device lacks it, and where it throws. */
export async function attempt<Facility, Answer>(
  facility: Facility | undefined,
  operation: (facility: Facility) => PromiseLike<Answer>,
): Promise<Answer> {
  if (!facility) throw new Error('The device lacks this')
  return operation(facility)
}

/** Fails when the device gives no answer in time. For whatever waits for the device alone, not for its user. */
export function inTime<Answer>(answer: Promise<Answer>, time = PATIENCE): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>
  const silence = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error('The device does not answer')), time)
  })
  return Promise.race([answer, silence]).finally(() => clearTimeout(timer))
}

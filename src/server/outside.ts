import { never } from '@/core/pure/never'
import { Stopped } from '@/ui/messages'

/**
 * Keeps a stopped call pending for ever, for code outside the app's modules: such
 * code doesn't know `Stopped`.
 */
export const withoutStops = <Answer>(answer: Promise<Answer>): Promise<Answer> =>
  answer.catch((failure: unknown) => {
    if (failure instanceof Stopped) return never()
    throw failure
  })

const isService = (member: unknown): member is object =>
  typeof member === 'function' || (typeof member === 'object' && member !== null)

/** Wraps a service and its members for code outside the app's modules. */
export const forOutside = <Service extends object>(service: Service): Service =>
  new Proxy(service, {
    get(target, name) {
      const member: unknown = Reflect.get(target, name)
      return isService(member) ? forOutside(member) : member
    },
    apply(operation, self, values) {
      const answer: unknown = Reflect.apply(operation as () => unknown, self, values)
      return answer instanceof Promise ? withoutStops(answer) : answer
    },
  })

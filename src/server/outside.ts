import { never } from '@/core/pure/never'
import { Stopped } from '@/ui/messages'

/** Code outside of the app's modules knows no stops: there, nothing follows on a call that was stopped. */
export const withoutStops = <Answer>(answer: Promise<Answer>): Promise<Answer> =>
  answer.catch((failure: unknown) => {
    if (failure instanceof Stopped) return never()
    throw failure
  })

const isService = (member: unknown): member is object =>
  typeof member === 'function' || (typeof member === 'object' && member !== null)

/** A service, with all that it has, as it is installed for such code. */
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

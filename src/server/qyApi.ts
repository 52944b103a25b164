import type { ErrorRecord } from '@/core/pure/envelope'
import { never } from '@/core/pure/never'
import { findOperation, prepareApiCall, type ApiName, type NamesOf, type Overrides, type Values } from './api'
import type { ApiAnswer } from './http'
import { withoutStops } from './outside'

/**
 * A call that is sent each time `then`, `catch` or `await` is used on it. With `catch`, or `then` with one
 * function, later handlers receive a failure. With `await`, or when returned from a `then` handler, the code
 * after it only runs on success.
 */
export interface ApiCall<Answer> extends PromiseLike<Answer> {
  then<Next = Answer, Other = never>(
    onSuccess?: ((answer: Answer) => Next | PromiseLike<Next>) | null,
    /** Only the JavaScript engine passes this, for `await` and for calls returned from a handler. */
    onFailure?: ((failure: ErrorRecord) => Other | PromiseLike<Other>) | null,
  ): Promise<Next | Other>
  catch<Other>(onFailure: (failure: ErrorRecord) => Other | PromiseLike<Other>): Promise<Answer | Other>
}

/**
 * Can also be called with overrides first. Passed to `then` as a handler, it takes the previous
 * result as its overrides.
 */
export interface UnboundApiCall extends ApiCall<ApiAnswer> {
  (overrides?: Overrides): ApiCall<ApiAnswer>
}

function defer(send: () => Promise<ApiAnswer>): ApiCall<ApiAnswer> {
  return {
    // The engine passes two functions, app code passes one: this tells `await` from a direct `then`.
    then: (onSuccess, onFailure) =>
      send().then(onSuccess, onSuccess && onFailure ? () => never() : onFailure),
    catch: (onFailure) => send().catch(onFailure),
  }
}

/**
 * The named server operations for code outside the app's modules, which use `callApi`. Returns a call that
 * hasn't been sent yet; names in "reportForm" return a function that sends at once.
 */
export function $qyApi<Name extends NamesOf<'reportForm'>>(
  name: Name,
): (...values: Values<Name>) => Promise<unknown>
export function $qyApi<Name extends ApiName>(name: Name, ...values: Values<Name>): UnboundApiCall
export function $qyApi(name: ApiName, ...values: unknown[]): unknown {
  const operation = findOperation(name)
  if (!operation) {
    console.warn('warn:api接口命名有误')
    return false
  }
  if (name.startsWith('reportForm.')) {
    return (...given: unknown[]) => prepareApiCall(operation(...given)).catch(() => never())
  }
  const request = operation(...values)
  const bind = (overrides?: Overrides) => defer(() => withoutStops(prepareApiCall(request, overrides)))
  return Object.assign(bind, bind())
}

import type { ErrorRecord } from '@/core/pure/envelope'
import { never } from '@/core/pure/never'
import { findOperation, prepareApiCall, type ApiName, type NamesOf, type Overrides, type Values } from './api'
import type { ApiAnswer } from './http'
import { withoutStops } from './outside'

/**
 * Sends each time that it is waited on. With one function, or with `catch`, a failure reaches the handlers that
 * follow. Awaited, or returned from a step of a chain, it goes on after success only.
 */
export interface ApiCall<Answer> extends PromiseLike<Answer> {
  then<Next = Answer, Other = never>(
    onSuccess?: ((answer: Answer) => Next | PromiseLike<Next>) | null,
    /** Only the engine passes it. */
    onFailure?: ((failure: ErrorRecord) => Other | PromiseLike<Other>) | null,
  ): Promise<Next | Other>
  catch<Other>(onFailure: (failure: ErrorRecord) => Other | PromiseLike<Other>): Promise<Answer | Other>
}

/** Also takes overrides first. As a step of a chain it takes them from the step before. */
export interface UnboundApiCall extends ApiCall<ApiAnswer> {
  (overrides?: Overrides): ApiCall<ApiAnswer>
}

function defer(send: () => Promise<ApiAnswer>): ApiCall<ApiAnswer> {
  return {
    // The engine passes two functions, people pass one: that tells a chain from a direct wait.
    then: (onSuccess, onFailure) =>
      send().then(onSuccess, onSuccess && onFailure ? () => never() : onFailure),
    catch: (onFailure) => send().catch(onFailure),
  }
}

/**
 * The named server operations as a service for code outside of the app's own modules, which use `callApi`.
 * Gives a call that is not sent yet. The names of "reportForm" give a function that sends as soon as it is called.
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

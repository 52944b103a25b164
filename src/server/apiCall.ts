import type { ErrorRecord } from '@/core/pure/envelope'
import { endWithoutResult } from '@/core/pure/never'

/**
 * How a named operation can be waited on. With one function, or with `catch`, a failure reaches the
 * handlers that follow. Awaited, or returned from a step of a chain, it goes on after success only: the
 * failure has been shown already, and no `catch` or `finally` runs.
 */
export interface ApiCall<Answer> extends PromiseLike<Answer> {
  then<Next = Answer, Other = never>(
    onSuccess?: ((answer: Answer) => Next | PromiseLike<Next>) | null,
    /** Only the engine passes it. */
    onFailure?: ((failure: ErrorRecord) => Other | PromiseLike<Other>) | null,
  ): Promise<Next | Other>
  catch<Other>(onFailure: (failure: ErrorRecord) => Other | PromiseLike<Other>): Promise<Answer | Other>
}

/** Asks for the answer each time it is waited on. */
export function apiCall<Answer>(answer: () => Promise<Answer>): ApiCall<Answer> {
  return {
    // The engine passes two functions, people pass one: that tells a chain from a direct wait.
    then: (onSuccess, onFailure) =>
      answer().then(onSuccess, onSuccess && onFailure ? () => endWithoutResult() : onFailure),
    catch: (onFailure) => answer().catch(onFailure),
  }
}

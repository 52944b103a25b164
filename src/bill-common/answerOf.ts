/**
 * Waits for an operation whose failure the caller wants to know. Awaited alone, a named operation goes on
 * after success only.
 */
export async function answerOf<Answer>(operation: PromiseLike<Answer>): Promise<Answer> {
  return operation.then((answer) => answer)
}

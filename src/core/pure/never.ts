/** For a call that nothing follows on, such as a further one of a burst: its promise never settles. */
export const never = <T = never>(): Promise<T> => new Promise<T>(() => {})

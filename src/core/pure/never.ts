/** Returns a promise that never settles, for calls to ignore, such as the further ones of a burst. */
export const never = <T = never>(): Promise<T> => new Promise<T>(() => {})

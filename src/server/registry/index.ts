/** Every named server operation, by namespace and method. */
export const apiRegistry = {}

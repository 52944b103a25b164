/** How long after a reading an action is sent without another one, in milliseconds. */
export const GLANCE = 3_000

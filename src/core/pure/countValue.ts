import { readNumber } from './numbers'

/** Base units to one scan or one kilogram of goods. Those for which nobody has set it count one by one. */
export const countValueOf = (goods: { countValue?: unknown } | null | undefined): number =>
  readNumber(goods?.countValue) || 1

import { readNumber } from './numbers'

/** Returns the base units that one scan or one kilogram adds; 1 for goods without a setting. */
export const countValueOf = (goods: { countValue?: unknown } | null | undefined): number =>
  readNumber(goods?.countValue) || 1

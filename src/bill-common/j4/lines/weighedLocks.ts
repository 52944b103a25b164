import { store } from '@/core/state/store'
import type { WeighedLine } from './lineRows'

/** Whether a weighed amount is locked. Some servers let users correct it. */
export const isWeighed = ({ isWeightSign }: Pick<WeighedLine, 'isWeightSign'>): boolean =>
  Boolean(isWeightSign && !store.systemParams.sysDZCCanModifyAcount)

/** The locks of families that lock only weighed amounts. */
export const weighedLocks = { amount: isWeighed }

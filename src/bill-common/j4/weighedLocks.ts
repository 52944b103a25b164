import { store } from '@/core/state/store'
import type { WeighedLine } from './lineRows'

/** The scale's amount holds, unless the server lets users correct it. */
export const isWeighed = ({ isWeightSign }: Pick<WeighedLine, 'isWeightSign'>): boolean =>
  Boolean(isWeightSign && !store.systemParams.sysDZCCanModifyAcount)

/** For families that lock nothing else. */
export const weighedLocks = { amount: isWeighed }

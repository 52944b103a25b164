import { store } from '@/core/state/store'

/** What the scale has weighed stays as it is, unless the server lets it be corrected. */
export const weighedLocks = {
  amount: ({ isWeightSign }: { isWeightSign?: boolean }): boolean =>
    Boolean(isWeightSign && !store.systemParams.sysDZCCanModifyAcount),
}

import { store } from '@/core/state/store'

/** Goods that may be counted in a second unit too. */
export interface AssistedGoods {
  name?: string
  hasAssistUnit?: boolean
  assistUnit?: string
}

/** Whether a picker shows the amount in the second unit. */
export const showsAssist = (goods?: AssistedGoods | null, assistUnitAmount?: unknown): boolean =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && goods?.hasAssistUnit) && assistUnitAmount != null

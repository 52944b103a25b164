import { store } from '@/core/state/store'

/** What pickers show of a row. Products and dishes come in the form of goods. */
export interface PickerRecord {
  goodsDTO?: {
    name?: string
    code?: string
    spec?: string
    imageUrls?: readonly string[] | null
    hasAssistUnit?: boolean
    assistUnit?: string
  } | null
  unitDTO?: { name?: string } | null
  bomDTO?: { name?: string } | null
  /** The amount in the goods' second unit; null when the row has none. */
  assistUnitAmount?: number | string | null
  checked?: boolean
  /** The goods have to be ordered, and are picked at any amount. */
  must?: boolean
}

/** Whether a picker shows the amount in the second unit. */
export const showsAssist = ({ goodsDTO, assistUnitAmount }: PickerRecord): boolean =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit) && assistUnitAmount != null

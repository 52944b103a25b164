import { store } from '@/core/state/store'

/** The fields that pickers show of a row. Products and dishes are given the form of goods. */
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
  /** The amount in the goods' second unit; null if the row has none. */
  assistUnitAmount?: number | string | null
  checked?: boolean
  /** The goods must be ordered, so they count as picked at any amount. */
  must?: boolean
}

/** Whether a picker shows the second amount. */
export const showsAssist = ({ goodsDTO, assistUnitAmount }: PickerRecord): boolean =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit) && assistUnitAmount != null

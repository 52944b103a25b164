import { setDate } from '@/core/pure/dates'
import type { Named } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import { timeText } from '@/ui/rows/rows'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { $qyGetBaseUrl } from '@/server'

export interface Dish extends Named {
  spec?: string
}

/** A sample that a kitchen keeps of a served dish. It is a flat record without lines. */
export interface Header {
  id?: string
  sysBillCode?: string
  /** 0: not processed, 1: processed. */
  billState?: number
  shopDTO?: Named
  /** The day on which the dish is on the menu. */
  foodDate?: number
  goodsMealsDTO?: Named
  foodsDTO?: Dish
  cookDTO?: Named
  /** In grams. */
  amount?: number
  samplerDTO?: Named
  samplDate?: number
  /** The address of the stored photo. */
  annexUrl?: string
  /** A photo that is not stored yet, as a data URL. */
  base64Str?: string
  /** The address of a stored photo that the next save deletes. */
  delFilename?: string
}

export type Bill = BillEditor<Header, BillLine, 'foodSamplBill'>

export const isProcessed = ({ billState }: Header): boolean => billState === 1

export const photoOf = ({ base64Str, annexUrl }: Header): string => base64Str || annexUrl || ''

/** Removes the photo. If it is stored, the next save tells the server. */
export function removePhoto(sample: Header): void {
  if (sample.annexUrl) sample.delFilename = sample.annexUrl
  Object.assign(sample, { base64Str: '', annexUrl: '' })
}

/** The texts on the printed label. The printer adds the captions. */
export const labelOf = (sample: Header) => ({
  id: sample.sysBillCode,
  foodResidueDate: timeText(sample.samplDate),
  menudate: sample.foodDate ? setDate(sample.foodDate) : '',
  // The page that opens when the label is scanned. The server offers it over HTTP only.
  barmsg: `http://${$qyGetBaseUrl()}/ewmapi/${sample.id}/foodSampleInfo`,
  itemName: sample.foodsDTO?.name,
  itemChef: sample.cookDTO?.name,
  eatTime: sample.goodsMealsDTO?.name,
  foodResidueMember: sample.samplerDTO?.name,
})

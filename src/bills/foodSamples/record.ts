import { setDate } from '@/core/pure/dates'
import type { Named } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import { timeText } from '@/bill-common/rows/rows'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { $qyGetBaseUrl } from '@/server'

export interface Dish extends Named {
  spec?: string
}

/** What a kitchen keeps of a dish that it has served. One flat record: a sample has no lines. */
export interface Header {
  id?: string
  sysBillCode?: string
  /** 0: not processed, 1: processed. */
  billState?: number
  shopDTO?: Named
  /** When the dish is on the menu. */
  foodDate?: number
  goodsMealsDTO?: Named
  foodsDTO?: Dish
  cookDTO?: Named
  /** In grams. */
  amount?: number
  samplerDTO?: Named
  samplDate?: number
  /** Address of the stored photo. */
  annexUrl?: string
  /** A photo that is not stored yet, as a data address. */
  base64Str?: string
  /** Address of a stored photo that the next save removes. */
  delFilename?: string
}

export type Bill = BillEditor<Header, BillLine, 'foodSamplBill'>

export const isProcessed = ({ billState }: Header): boolean => billState === 1

export const photoOf = ({ base64Str, annexUrl }: Header): string => base64Str || annexUrl || ''

/** The photo that was shown goes; of a stored one the server is told. */
export function removePhoto(sample: Header): void {
  if (sample.annexUrl) sample.delFilename = sample.annexUrl
  Object.assign(sample, { base64Str: '', annexUrl: '' })
}

/** What the printer puts on the label, behind captions of its own. */
export const labelOf = (sample: Header) => ({
  id: sample.sysBillCode,
  foodResidueDate: timeText(sample.samplDate),
  menudate: sample.foodDate ? setDate(sample.foodDate) : '',
  // Whoever scans the label opens a page of the server, which answers there without encryption only.
  barmsg: `http://${$qyGetBaseUrl()}/ewmapi/${sample.id}/foodSampleInfo`,
  itemName: sample.foodsDTO?.name,
  itemChef: sample.cookDTO?.name,
  eatTime: sample.goodsMealsDTO?.name,
  foodResidueMember: sample.samplerDTO?.name,
})

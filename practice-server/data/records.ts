/** The records that the server hands out, bills and lines refer to them as `goodsDTO`, `unitDTO` and so on. */
export interface Named {
  id: string
  name: string
}

export interface Unit extends Named {
  /** Factor to the goods' base unit. */
  value: number
}

export interface Goods extends Named {
  code: string
  pinYin: string
  spec: string
  barCode: string
  barCodeFlag: '0' | '1'
  imageUrls: string[]
  classId: string
  /** The base unit; `units` holds the others too. */
  unitsId: string
  unitName: string
  unitValue: number
  units: Unit[]
  /** Price without tax of one base unit. */
  price: number
  /** Tax rate as a fraction. */
  taxes: number
  /** 1: can be weighed. */
  weightVisibility: 0 | 1
  /** Base units to the kilogram of a weighing, and to one scan of the bar code; nobody has set it for onions. */
  countValue: number | null
  /** Has a shelf life: its production date is asked for. `expFlag` is the cloud server's word for it. */
  periodFlag: boolean
  expFlag: boolean
  hasAssistUnit: boolean
  assistUnitFlag: boolean
  assistUnit: string
  /** Base units to one assist unit. */
  assistUnitRatio: number
}

export interface Warehouse extends Named {
  code: string
  pinYin: string
  shopId: string
}

export interface Organisation extends Named {
  code: string
  /** 0 store, 1 distribution centre */
  orgFlag: 0 | 1
  /** The same, as transfers between organisations call it. */
  organType: 0 | 1
  shopAreaId: string
}

export interface Partner extends Named {
  code: string
  pinYin: string
  phone: string
  /** A supplier's: the tax rates of its lines may be changed. */
  editTaxesFlag?: boolean
  /** "1": the prices of its goods are fixed. */
  couldChangePrice?: string
}

export const named = (id: string, name: string): Named => ({ id, name })

/** Master data. Bills and lines contain these records as `goodsDTO`, `unitDTO` and so on. */
export interface Named {
  id: string
  name: string
}

export interface Unit extends Named {
  /** The factor to the goods' base unit. */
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
  /** The base unit; `units` contains all units. */
  unitsId: string
  unitName: string
  unitValue: number
  units: Unit[]
  /** The price of one base unit without tax. */
  price: number
  /** The tax rate as a fraction. */
  taxes: number
  /** 1: can be weighed. */
  weightVisibility: 0 | 1
  /** The base units that a kilogram or a scan of the barcode adds; null for onions. */
  countValue: number | null
  /**
   * The goods have a shelf life, so the client asks for the production date. The cloud
   * server calls it `expFlag`.
   */
  periodFlag: boolean
  expFlag: boolean
  hasAssistUnit: boolean
  assistUnitFlag: boolean
  assistUnit: string
  /** The number of base units in one second unit. */
  assistUnitRatio: number
}

export interface Warehouse extends Named {
  code: string
  pinYin: string
  shopId: string
}

export interface Organisation extends Named {
  code: string
  /** 0 store, 1 distribution centre. */
  orgFlag: 0 | 1
  /** Same as `orgFlag`, for transfers between organisations. */
  organType: 0 | 1
  shopAreaId: string
}

export interface Partner extends Named {
  code: string
  pinYin: string
  phone: string
  /** For suppliers: the tax rates of their lines can be changed. */
  editTaxesFlag?: boolean
  /** "1": the supplier's prices are fixed. */
  couldChangePrice?: string
}

export const named = (id: string, name: string): Named => ({ id, name })

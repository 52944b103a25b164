import type { BillLine } from '../lines'

/** Goods as the cloud server's pickers and scans return them: a flat record. */
export interface FlatGoods {
  goodsId: string
  goodsName: string
  goodsCode: string
  goodsImgUrl?: string
  barCode?: string
  expFlag?: boolean
  /** The names of specification and search code depend on the kind of bill. */
  goodsSpec?: string
  spec?: string
  goodsSign?: string
  sign?: string
  unitId: string
  unitName: string
  unitValue: number
  assistUnitFlag?: boolean
  assistUnitRatio?: number
}

/**
 * Turns goods into a line. The line keeps the goods' own fields, which say what may be changed and hold the
 * second unit. Prices have other names in each kind of bill, so the family adds them.
 */
export const lineOfGoods = <Goods extends FlatGoods>(goods: Goods) => ({
  ...goods,
  uuid: '',
  goodsDTO: {
    id: goods.goodsId,
    imageUrls: goods.goodsImgUrl ? [goods.goodsImgUrl] : [],
    name: goods.goodsName,
    spec: goods.goodsSpec ?? goods.spec,
    code: goods.goodsCode,
    pinYin: goods.goodsSign ?? goods.sign,
    barCode: goods.barCode,
    expFlag: goods.expFlag,
    assistUnitFlag: goods.assistUnitFlag,
    assistUnitRatio: goods.assistUnitRatio,
  } satisfies BillLine['goodsDTO'],
  unitDTO: { id: goods.unitId, name: goods.unitName, value: goods.unitValue },
})
